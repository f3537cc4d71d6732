/*
 * Lets the administrator spawn vehicles and paint or delete the one he sits in. Models and colours
 * are shown in grids that LayOutGrid builds; a selected item hands its number to AdminPanel, which
 * checks the player's situation again and sends the order through MPClient. Paint and delete
 * orders ask OwnVehicle for the server's number at that moment instead of keeping one. An order
 * starts with TooEarly and ends with OrderSent, so a refusal starts no cooldown.
 */
#include "admin/admin_items.h"
#include "admin/admin_panel.h"
#include "admin/movie_camera.h"

#include "core/areas.h"
#include "engine/navigation.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/mp_vehicles_list.h"
#include "multiplayer/mp_vehicles_streamer.h"
#include "multiplayer/multiplayer.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "vehicles/vehicle_info.h"

/// Vehicles that an administrator brings, paints and takes away.
namespace game {

namespace {

constexpr const char *ExitVehicle = "<color=red>Please exit your current vehicle!</color>",
                     *BadPlace = "<color=red>You can't spawn a vehicle in this location!</color>",
                     *EnterVehicle = "<color=red>You need to enter a vehicle!</color>",
                     *EnterUnwanted = "<color=red>Please enter the vehicle you want to delete!</color>";

bool OnFoot() { return PlayerController::Instance->playerState == PlayerState::OnFoot; }

/// Number of the server's vehicle in which the player sits; -1: none.
int OwnVehicle() {
    // The stored value is one higher than the vehicle's number, so 0 becomes -1. The player's
    // state, the local vehicle and the server's list must all agree; a result of 0 or more
    // therefore means that Multiplayer's inVehicle can be used, as BuildVehicleColorList does.
    const int number = MPClient::Instance->myPlayerData().inVehicle - 1;
    const bool sits =
        !OnFoot() && Multiplayer::Instance->inVehicle && MPClient::Instance->vehiclesList->IsVehicleCreated(number);
    return sits ? number : -1;
}

/// Three beside each other. Makes those that are missing and hides those that are too many.
template <class Item>
void LayOutGrid(std::vector<Ref<Item>> &items, const Template &item, UiRect &list, int count,
    const std::function<void(Item &item, int number)> &fill) {
    constexpr float Row = 90, Margin = 5;
    constexpr Vec2 First{57.5f, -50};
    // Items are kept for the next call and hidden when too many, not destroyed. As they are used
    // again, fill has to set everything that depends on the number.
    while (static_cast<int>(items.size()) < count)
        items.emplace_back(item.Copy(&list.Object()).template Need<Item>());
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        Item &one = *items[static_cast<std::size_t>(i)];
        one.Object().SetActive(i < count);
        if (i >= count) continue;
        // Item 4 gets column 1 and row 1: one width to the right of the first item and one height
        // below it.
        const Vec2 size = one.rectTransform->Size(), cell(static_cast<float>(i % 3), static_cast<float>(i / 3));
        one.rectTransform->SetAnchoredPosition(First + Vec2(cell.x * size.x, -cell.y * size.y));
        fill(one, i);
    }
    // Seven items give (7 - 1) / 3 = 2, so the height is 2 * 90 + 90 + 5 = 275. An empty list is
    // as high as one row, 95, because the count is raised to 1.
    list.SetHeight(static_cast<float>((std::max(count, 1) - 1) / 3) * Row + Row + Margin);
}

}

// New ones

void ASpawnVehicleItem::ItemSelected() { AdminPanel::Instance->SelectedVehicleForSpawn(modelId); }

void AdminPanel::OpenSpawnVehiclePage() {
    ShowInfo("Select Vehicle to spawn!", false);
    // Without a streamer the list isn't built and the flag stays false, so the next opening tries
    // again.
    if (!spawnVehiclePage.created) BuildSpawnVehicleList();
    RefreshVehiclePreviews();
    if (!OnFoot()) ShowInfo(ExitVehicle, true);
    if (!CanSpawnVehicleHere()) ShowInfo(BadPlace, true);
}

/// Civilians' first, motorcycles before cars.
void AdminPanel::BuildSpawnVehicleList() {
    if (!MPClient::Instance->vehiclesStreamer) return;
    using enum VehicleType;
    std::vector<std::pair<int, VehicleType>> models;
    // Each inner list is a group. The groups follow one another as written, while models within a
    // group keep their order from spawnVehiclePage.models. A type that is in no group gets no
    // item.
    for (const std::vector<VehicleType> &kinds : std::vector<std::vector<VehicleType>>{{CivMoto}, {CivilianCar},
             {PoliceMoto}, {PoliceCar, SwatCar, FBICar, PoliceHelicopter}, {Ambulance, Firetruck}})
        for (const auto &model : spawnVehiclePage.models)
            if (std::find(kinds.begin(), kinds.end(), model.second) != kinds.end()) models.push_back(model);
    LayOutGrid<ASpawnVehicleItem>(spawnVehiclePage.vehicleList, spawnVehiclePage.item, *spawnVehiclePage.contentRect,
        static_cast<int>(models.size()), [&](ASpawnVehicleItem &item, int number) {
            const auto &[model, type] = models[static_cast<std::size_t>(number)];
            item.modelId = model;
            item.waiting->sprite = spawnVehiclePage.symbolOf(type);
        });
    spawnVehiclePage.created = true;
}

/// They are taken one after the other, so some may have come since.
void AdminPanel::RefreshVehiclePreviews() {
    const MPVehiclesStreamer *streamer = MPClient::Instance->vehiclesStreamer.Get();
    if (!streamer) return;
    for (const Ref<ASpawnVehicleItem> &item : spawnVehiclePage.vehicleList) {
        const std::shared_ptr<Texture> picture = streamer->GetVehiclePreview(item->modelId);
        // A picture is turned into a sprite once for each item. The shared previewPart is copied
        // first, so that setting the texture doesn't change it for the other items.
        if (picture && !item->preview->sprite) {
            Sprite sprite = spawnVehiclePage.previewPart;
            sprite.texture = picture;
            item->preview->sprite = std::make_shared<const Sprite>(sprite);
        }
        item->preview->SetEnabled(picture != nullptr);
        item->waiting->SetEnabled(!picture);
    }
}

/// On open ground, three metres from whatever ends it.
bool AdminPanel::CanSpawnVehicleHere() {
    constexpr AreaMask Ground = AllAreas & ~(AreaBit(area::NoCars) | AreaBit(area::BuildingInterior));
    constexpr float Room = 3;
    if (GameManager::Instance->playerCharacterInfo->InInterior() || MovieCamera::Filming()) return false;
    const Vec3 here = PlayerPosition::Instance->GetPlayerPosition();
    if (!GameManager::IsPositionOnNavMesh(here, Ground)) return false;
    const NavPoint edge = Navigation::NearestEdge(here, Ground);
    // Finding no edge counts as no room. Both sides are squared, so an edge exactly 3 m away, 9
    // against 9, still refuses the place.
    return edge && SquaredDistance(here, edge.position) > Room * Room;
}

void AdminPanel::SelectedVehicleForSpawn(int modelId) {
    constexpr float Cooldown = 3, Lower = 0.4f; // seconds, metres
    if (TooEarly()) return;
    // The player may have got into a vehicle or walked on since the page was opened, so its
    // warnings can't be relied on here.
    if (!OnFoot()) return ShowInfo(ExitVehicle, true);
    if (!CanSpawnVehicleHere()) return ShowInfo(BadPlace, true);
    const PlayerPosition &player = *PlayerPosition::Instance;
    MPClient::Instance->SendAdminSpawnVehicle(
        modelId, player.GetPlayerPosition() - Up * Lower, player.GetPlayerRotation());
    OrderSent(Cooldown);
}

// Paint

void AVehicleColorItem::ItemSelected() { AdminPanel::Instance->SelectedColorForVehicle(colorId); }

void AdminPanel::BuildVehicleColorList() {
    constexpr float Alpha = 0.86f;
    if (!MPClient::Instance->vehiclesStreamer) return;
    const bool seated = OwnVehicle() >= 0;
    // For a player without a vehicle the list is empty, which makes LayOutGrid hide the colours of
    // an earlier one. The place in car_Colors is also the colorId that is sent.
    const std::vector<Color> colors = seated ? Multiplayer::Instance->inVehicle->car_Colors : std::vector<Color>();
    LayOutGrid<AVehicleColorItem>(vehicleColorPage.colorList, vehicleColorPage.item, *vehicleColorPage.contentRect,
        static_cast<int>(colors.size()), [&](AVehicleColorItem &item, int number) {
            item.colorId = number;
            item.colorImage->color = colors[static_cast<std::size_t>(number)].WithAlpha(Alpha);
        });
    if (seated)
        ShowInfo("Select Vehicle Color!", false);
    else
        ShowInfo(EnterVehicle, true);
}

void AdminPanel::SelectedColorForVehicle(int colorId) {
    constexpr float Cooldown = 2;
    if (TooEarly()) return;
    const int vehicle = OwnVehicle();
    // He has got out with the page still open: building the list again empties it and asks him to
    // enter a vehicle.
    if (vehicle < 0) return BuildVehicleColorList();
    MPClient::Instance->SendAdminChangeVehicleColor(vehicle, colorId);
    OrderSent(Cooldown);
}

// Away with it

void DeleteVehiclePage::SetPanel(int panel) {
    currentPanel = panel;
    emptyPanel->SetActive(panel == Empty);
    confirmPanel->SetActive(panel == Confirmation);
}

void AdminPanel::UpdateDeleteVehiclePage() {
    const bool seated = OwnVehicle() >= 0;
    deleteVehiclePage.SetPanel(seated ? DeleteVehiclePage::Confirmation : DeleteVehiclePage::Empty);
    if (seated)
        ShowInfo("Please confirm delete vehicle action!", false);
    else
        ShowInfo(EnterUnwanted, true);
}

void AdminPanel::DeleteVehicleConfirm() {
    constexpr float Cooldown = 2;
    if (TooEarly()) return;
    const int vehicle = OwnVehicle();
    // Nothing is sent once he has got out; the page changes to its empty panel instead.
    if (vehicle < 0) return UpdateDeleteVehiclePage();
    MPClient::Instance->SendAdminDeleteVehicle(vehicle);
    OrderSent(Cooldown);
}

}
