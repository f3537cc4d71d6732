/*
 * Builds a table of interiors that is indexed by their interiorId. The register components hand
 * their configs to the manager through Tell when they start; it grows the table to fit, and
 * Interior() looks them up there. Apart from that, a config whose trigger a character enters makes
 * itself that character's interior.
 */
#include "houses/interiors.h"

#include "core/tags.h"
#include "engine/physics.h"
#include "player/character_info.h"

namespace game {

void InteriorConfig::OnTriggerEnter(Collider &other) {
    if (other.Object().Tag() != tag::Character) return;
    if (auto *character = other.Object().GetAbove<CharacterInfo>()) character->SetInterior(this);
}

void InteriorRegister::OnSetUp() {
    if (!interiorConfig) interiorConfig = Get<InteriorConfig>();
}

void InteriorRegister::OnStart() { Tell(&InteriorsManager::RegisterInterior, interiorConfig.Get()); }

void InteriorRegisterMultiple::OnSetUp() {
    if (!interiorConfigs.empty()) return;
    for (InteriorConfig *config : Object().AllBelow<InteriorConfig>())
        interiorConfigs.emplace_back(*config);
}

void InteriorRegisterMultiple::OnStart() { Tell(&InteriorsManager::RegisterInteriors, interiorConfigs); }

void InteriorsManager::OnCreated() { Instance = *this; }

// A number below 0, past the end or in a gap gives null.
InteriorConfig *InteriorsManager::Interior(int number) const {
    return number >= 0 && number < static_cast<int>(interiors.size())
               ? interiors[static_cast<std::size_t>(number)].Get()
               : nullptr;
}

void InteriorsManager::RegisterInterior(InteriorConfig *config) {
    if (!config || config->interiorId < 0) return;
    const auto place = static_cast<std::size_t>(config->interiorId);
    // Id 5 in an empty table makes six places, of which 0 to 4 stay empty until their own configs
    // register. A second config with the same id replaces the first.
    if (interiors.size() <= place) interiors.resize(place + 1);
    interiors[place] = *config;
}

void InteriorsManager::RegisterInteriors(const std::vector<Ref<InteriorConfig>> &configs) {
    for (const Ref<InteriorConfig> &config : configs)
        RegisterInterior(config.Get());
}

}
