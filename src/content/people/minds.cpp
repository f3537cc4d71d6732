/*
 * Puts together the components that let a character act, according to his kind, and fills the
 * actors manager with the looks it can draw on. GiveMind adds what the walking kinds have in
 * common and then what sets fighters, police, guards, crew and heist actors apart. CastActors is
 * independent of it and only sets lists and limits.
 */
#include "content/people/minds.h"

#include "content/people/catalogue.h"

#include "characters/actors_manager.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_aggressive_run_on_death.h"
#include "characters/ai_character.h"
#include "characters/ai_character_fixed_update.h"
#include "characters/ai_character_map_icon.h"
#include "characters/ai_character_movement.h"
#include "characters/ai_character_revive.h"
#include "characters/ai_cop.h"
#include "characters/ai_pedestrian.h"
#include "characters/crew_manners.h"
#include "characters/custom_agent.h"
#include "content/people/voice.h"
#include "engine/navigation.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "player/character_health.h"

namespace content {

using namespace game;
using Kind = CharacterConfigType;

namespace {

bool IsPolice(Kind kind) { return kind == Kind::StreetCop || kind == Kind::SWAT || kind == Kind::FBI; }

bool Fights(Kind kind) { return kind != Kind::Civilian && kind != Kind::HeistActorScared; }

}

void GiveMind(SceneObject &root, Kind kind) {
    root.Add<AICharacter>();
    // He gets the AICharacter and nothing more: no voice, no legs, no agent. Whatever every kind
    // needs has to be added above this line.
    if (kind == Kind::MPHeistActor) return; // led by the server
    root.AddChild("Voice", {0, 1.6f, 0}).Add<Voice>([&](Voice &voice) {
        voice.mouth = voice.Object().Add<SoundSource>([](SoundSource &source) {
            source.nearest = 3;
            source.farthest = 60;
        });
    });
    root.Add<AICharacterFixedUpdate>();
    root.Add<AIPedestrian>();
    if (Fights(kind)) root.Add<AIAggressive>();
    root.Add<AICharacterMovement>([kind](AICharacterMovement &legs) {
        constexpr float KeepsUp = 1.6f;                               // with a player who runs
        legs.defaultWalkingSpeed = Random::Shared().Real(1.1f, 1.4f); // nobody keeps step with the next
        // Replaces the random pace drawn just before, so the whole crew walks at the same speed.
        if (kind == Kind::Player3RD) legs.defaultWalkingSpeed = KeepsUp;
    });
    root.Add<NavAgent>([](NavAgent &agent) {
        // The agent does not move the object itself; the pace of walking belongs to
        // AICharacterMovement.
        agent.movesObject = false;
        agent.radius = 0.3f;
    });
    root.Add<NavObstacle>([](NavObstacle &body) {
        body.radius = 0.35f;
        body.cuts = false;
        // Off from the start, so a new character is an agent and does not block the mesh as an
        // obstacle.
        body.SetEnabled(false);
    });
    root.Add<CustomAgent>();
    if (kind != Kind::Civilian && kind != Kind::HeistActorScared) root.Add<AICharacterMapIcon>();
    if (IsPolice(kind)) root.Add<AICop>();
    if (kind == Kind::Security) root.Add<AIOtherCopMapIcon>();
    if (kind == Kind::Player3RD) {
        root.Add<AICharacterRevive>();
        root.Add<CrewManners>();
    }
    if (kind == Kind::HeistActorAggresive) {
        // Get is used without a check, so the CharacterHealth must be on the root before GiveMind
        // is called.
        root.Get<CharacterHealth>()->doNotDie = true;
        root.Add<AIAggressiveRunOnDeath>();
    }
}

void CastActors(ActorsManager &actors) {
    // The one in ten named below is 6 out of 54 + 6, so these two numbers belong together.
    actors.civilianModels = LooksOf(PersonRole::Civilian, 54);
    actors.streetCopModels = LooksOf(PersonRole::Police, 6); // one in ten is on his beat: a shot brings two or three
    actors.swatModels = LooksOf(PersonRole::Swat, 6);
    actors.fbiModels = LooksOf(PersonRole::Fbi, 6);
    actors.securityModels = LooksOf(PersonRole::Guard, 6);
    actors.robberGangsterModels = LooksOf(PersonRole::Gangster, 6);
    actors.robberMediumModels = LooksOf(PersonRole::Robber, 6);
    actors.robberRifleModels = LooksOf(PersonRole::Gunman, 6);
    actors.maxPeds = 40;
    actors.pedsPerCheck = 4;
    actors.requestPeds = true;
}

}
