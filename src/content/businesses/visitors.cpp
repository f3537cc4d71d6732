#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "content/city/city.h"
#include "content/scenes/game_scene.h"
#include "engine/physics.h"
#include "heists/business_defence.h"
#include "heists/business_robbery.h"
#include "heists/heists_manager.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "player/the_player.h"

namespace content {

namespace {

struct Visitor {
    int business;
    float column, row, looks; // a letter of the floor plan; degrees
    CharacterConfigType kind = CharacterConfigType::Civilian;
};

constexpr auto Officer = CharacterConfigType::StreetCop;

constexpr Visitor visitors[]{
    // By the fridges, at the freezer and at the till
    {0, 9.2f, 2.1f, 0},
    {0, 11.4f, 6, 180},
    {0, 5.4f, 7, 270},
    {1, 12.3f, 2.1f, 0},
    {1, 5.4f, 5, 270},
    // At the machines, at a table, and a second clerk
    {2, 10.5f, 7.2f, 0},
    {2, 14.6f, 7.2f, 0},
    {2, 4.5f, 10.1f, 0},
    {2, 15, 9.6f, 90},
    {2, 6, 6, 180},
    // Bent over the jewels
    {3, 5, 6, 180},
    {3, 14, 9, 180},
    {3, 16.8f, 9, 180},
    {3, 9.5f, 9.3f, 0},
    // At the tables, their dealers, and at the machines
    {4, 12.6f, 6.9f, 180},
    {4, 12.3f, 9.2f, 0},
    {4, 13.1f, 9.2f, 0},
    {4, 16.5f, 11.2f, 0},
    {4, 12.5f, 15.1f, 0},
    {4, 1.9f, 9, 90},
    {4, 6.2f, 10, 270},
    // At the counters, and clerks behind them
    {5, 8.5f, 12.2f, 0},
    {5, 20, 12.2f, 0},
    {5, 21.2f, 12.4f, 0},
    {5, 19, 10, 180},
    {5, 14.4f, 16.9f, 30},
    // Between the cases
    {6, 5, 5, 180},
    {6, 8.2f, 5, 180},
    {6, 10.8f, 8, 180},
    {6, 12.1f, 6.7f, 90},
    // At the reception, in the offices, and who waits
    {7, 11, 12.1f, 180},
    {7, 10.6f, 14.2f, 0},
    {7, 17.4f, 9, 240},
    {7, 18.1f, 9.4f, 60},
    {7, 20.5f, 13, 90},
    // Who reports something, and who listens
    {8, 15, 22.1f, 0},
    {8, 15.2f, 20, 180, Officer},
    {8, 18.6f, 20, 180, Officer},
    {8, 13.2f, 17, 150, Officer},
    {9, 18, 22.1f, 0},
    {9, 17.8f, 20, 180, Officer},
    {9, 14.4f, 20, 180, Officer},
    {9, 20.5f, 17, 210, Officer},
};

/// Customers and staff of the business that is near. They duck when it is robbed, and stay away while cops fight there.
class Visitors : public Component {
    void OnStart() override { Start(Watch()); }

    Routine Watch() {
        for (;; co_await Seconds(0.25f)) {
            const int next = OpenBusinessNear();
            if (next != business) Leave();
            business = next;
            if (business != -1) Come();
            const bool robbed = IsRobbed();
            if (std::exchange(afraid, robbed) != robbed) Duck();
        }
    }

    int OpenBusinessNear() const {
        constexpr float Near = 35; // metres around its middle
        if (!PlayerPosition::Instance || !ActorsManager::Instance || !HeistsManager::Instance) return -1;
        const Vec2 player = city::FromAbove(player::Place());
        int found = -1;
        float nearest = Near;
        for (const city::OpenBuilding &building : city::TheCity().openBuildings) {
            const float away = building.area.Contains(player) ? 0 : glm::distance(building.area.centre, player);
            if (building.business < 0 || away >= nearest || IsDefended(building.business)) continue;
            nearest = away;
            found = building.business;
        }
        return found;
    }

    static bool IsDefended(int number) {
        const auto &side = HeistsManager::Instance->heists.at(static_cast<std::size_t>(number)).copHeist;
        const auto *mission = side ? side->Get<BusinessDefence>() : nullptr;
        return mission && mission->heistStep != BusinessDefence::Idle;
    }

    /// One at a time, as each needs a body.
    void Come() {
        for (; next < std::size(visitors); ++next) {
            const Visitor &visitor = visitors[next];
            if (visitor.business != business) continue;
            const bool robber = player::Team() == Team::Robbers;
            if (visitor.kind == Officer && robber) continue; // the raid brings its own
            const city::OpenBuilding &rooms = city::TheCity().openBuildings.at(static_cast<std::size_t>(business));
            const city::Spot spot = rooms.OnLetter(visitor.column, visitor.row, visitor.looks);
            if (!Physics::Ray(spot.position + Up, -Up, 2)) return; // his floor is not there yet
            AICharacter *actor =
                ActorsManager::Instance->CreateStaticActor(visitor.kind, spot.position, {0, spot.yaw, 0}, true);
            if (actor) here.emplace_back(*actor);
            if (actor && afraid) actor->characterInfo->animations->PlayOtherAnimation(OtherAnimation::Hide);
            ++next;
            return;
        }
    }

    void Leave() {
        for (const Ref<AICharacter> &actor : std::exchange(here, {}))
            if (actor) Tell(&ActorsManager::DisposeActor, *actor, true, true);
        next = 0;
        afraid = false;
    }

    bool IsRobbed() const {
        if (business == -1) return false;
        const auto &side = HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).robberHeist;
        const auto *robbery = side ? side->Get<BusinessRobbery>() : nullptr;
        return robbery && robbery->heistRunning;
    }

    void Duck() {
        for (const Ref<AICharacter> &actor : here)
            if (actor && actor->characterInfo->IsAlive())
                actor->characterInfo->animations->PlayOtherAnimation(
                    afraid ? OtherAnimation::Hide : OtherAnimation::None);
    }

    int business = -1;
    std::size_t next = 0;
    bool afraid = false;
    std::vector<Ref<AICharacter>> here;
};

void MakeVisitors(Scene &scene) { SceneObject::New("Visitors", nullptr, &scene).Add<Visitors>(); }

const SingleplayerPart part{26, MakeVisitors};

}

}
