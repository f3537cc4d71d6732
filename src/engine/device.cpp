/*
 * Holds one current object per kind of platform service, made from its base class on first
 * request, until Use puts another in its place.
 */
#include "engine/device.h"

#include "engine/log.h"

#include <SDL2/SDL_misc.h>

namespace engine {

template <class Service> static std::unique_ptr<Service> &Current() {
    // The pointer itself is never freed, so a service can still be reached while other statics are
    // destroyed at exit.
    static auto &current = *new std::unique_ptr<Service>(std::make_unique<Service>());
    return current;
}

template <class Service> static void Replace(std::unique_ptr<Service> service) {
    // Null brings the default back. The former service is destroyed here, so references fetched
    // earlier dangle.
    Current<Service>() = service ? std::move(service) : std::make_unique<Service>();
}

GameServices &Device::Games() { return *Current<GameServices>(); }
// Inside Device the plain name means the method, hence the engine:: before the class.
Adverts &Device::Adverts() { return *Current<engine::Adverts>(); }
Notifications &Device::Notifications() { return *Current<engine::Notifications>(); }
engine::Store &Device::Store() { return *Current<engine::Store>(); }
void Device::Use(std::unique_ptr<GameServices> services) { Replace(std::move(services)); }
void Device::Use(std::unique_ptr<engine::Adverts> adverts) { Replace(std::move(adverts)); }
void Device::Use(std::unique_ptr<engine::Notifications> notifications) { Replace(std::move(notifications)); }
void Device::Use(std::unique_ptr<engine::Store> store) { Replace(std::move(store)); }

void Device::OpenLink(const std::string &address) {
    if (!address.starts_with("https://")) {
        Log::Warning("only web pages with an encrypted address are opened");
    } else if (SDL_OpenURL(address.c_str()) != 0) {
        Log::Warning("no browser could be opened");
    }
}

std::string Device::Version() { return GAME_VERSION; }

}
