/*
 * Puts steered players into the world, each a BareClient on its own object with a Regular beside
 * it that drives it frame by frame. InviteRegulars sets the name, key, team and two points near a
 * spawn place; from then on OnFrame reads the client's state and joins, spawns or walks
 * accordingly. The connection comes first: while the client has no number, nothing else is tried.
 */
#include "content/regulars.h"

#include "content/city/city.h"
#include "engine/time.h"
#include "services/bare_client.h"
#include "services/records.h"
#include "services/seeds.h"

namespace content {

using namespace game;
using services::BareClient;

namespace {

/// Somebody who strolls about his place, whoever else plays.
class Regular : public Component {
public:
    Vec3 home = Zero, corner = Zero;

private:
    void OnFrame() override {
        constexpr float Lies = 10, Stays = 12; // seconds
        BareClient &player = *Get<BareClient>();
        const double now = Time::Precise();
        if (player.number == 0) {
            there = false;
            // One time serves joining and walking: after a try at joining, 12 seconds pass before
            // the next try or the first walk.
            if (now < next) return;
            next = now + Stays;
            player.Join(); // the machine slept
        } else if (!there || (player.diedAt != 0 && now - player.diedAt > Lies)) {
            there = true;
            player.Spawn(home, 0);
        } else if (player.diedAt == 0 && player.Arrived() && now > next) {
            next = now + Stays;
            player.heard.clear(); // he answers nobody, and the server may run for months
            player.orders.clear();
            // exchange gives the old value, so the first walk, with atHome still true, leads to
            // the corner and the next one back.
            player.Walk({std::exchange(atHome, !atHome) ? corner : home}, 1.4f);
        }
    }
    bool there = false, atHome = true;
    double next = 12; // he is on his way in
};

}

void InviteRegulars(services::Records &records) {
    const auto &city = city::TheCity();
    for (int i = 0; i < services::Steered; i++) {
        const bool cop = i == services::Steered - 1; // or robbers were full for newcomers
        // The cop takes the place with his own number i, not the first; at() throws if the city
        // has too few.
        const auto &spot = (cop ? city.copSpawns : city.robberSpawns).at(static_cast<std::size_t>(i));
        const Vec3 ground = spot.position - Up, ahead = FromAngles(0, spot.yaw, 0) * Forward;
        SceneObject &object = SceneObject::New("Regular");
        object.Add<BareClient>([&](BareClient &player) {
            player.name = records.NameOf(i + 1);
            player.key = records.KeyOf(i + 1);
            player.character = -(i + 3);
            player.team = cop ? Team::Cops : Team::Robbers;
        });
        object.Add<Regular>([&](Regular &regular) {
            regular.home = ground + ahead * 2.0f;
            regular.corner = ground + ahead * 5.0f;
        });
    }
}

}
