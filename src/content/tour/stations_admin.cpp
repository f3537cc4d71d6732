#include "admin/admin_panel.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "ui/players_dialogs.h"

/// The founder of a private game uses his powers.
namespace content {

using namespace game;

namespace {

constexpr Vec3 Quarter{168, 4.2f, 262};

void Administrate(Tour &tour) {
    auto &server = NewOnline<services::GameServer>(
        "Game server", [](services::GameServer &made) { made.info.serverType = ServerType::Private; });
    const Stretch street = StretchNear(Quarter);
    JoinServer(tour, street.At(0, 7), street.Heading() - 90);
    auto &other = NewOnline<services::BareClient>("Other player", [](services::BareClient &one) { one.name = "Max"; });
    tour.WaitUntil("another player", 10, [&] { return other.number > 0; });

    PlayersDialogs::Instance->ShowAdminPanel();
    tour.Wait(0.5f);
    for (const char *page :
        {"Settings", "Admins", "Kick, ban", "Banned", "Time", "Spawn", "Paint", "Delete", "Teleport", "Film"}) {
        tour.Tap(std::string(page) + " page");
        tour.Wait(0.5f);
        tour.Picture(page, fmt::format("the page \"{}\"", page));
    }
    PlayersDialogs::Instance->HideAdminPanel(false);
    other.Leave();
    other.Object().Destroy();
    LeaveServer(tour);
    server.Object().Destroy();
}

const Tour::Station adminStation{1210, "admin", Administrate};

}

}
