#include "characters/singleplayer.h"

namespace game {

void Singleplayer::SetWantedLevel(int)
{
    Unbuilt("Singleplayer::SetWantedLevel");
}

void Singleplayer::ClearWantedLevel(bool, bool)
{
    Unbuilt("Singleplayer::ClearWantedLevel");
}

void Singleplayer::UpdateWantedArea(bool)
{
    Unbuilt("Singleplayer::UpdateWantedArea");
}

bool Singleplayer::PlayerInWantedArea() const
{
    Unbuilt("Singleplayer::PlayerInWantedArea");
    return false;
}

bool Singleplayer::InWantedArea(Vec3) const
{
    Unbuilt("Singleplayer::InWantedArea");
    return false;
}

void Singleplayer::OnPlayerKill()
{
    Unbuilt("Singleplayer::OnPlayerKill");
}

void Singleplayer::OnPlayerEnterVehicle(VehicleInfo*, bool)
{
    Unbuilt("Singleplayer::OnPlayerEnterVehicle");
}

void Singleplayer::OnPlayerExitVehicle(VehicleInfo*)
{
    Unbuilt("Singleplayer::OnPlayerExitVehicle");
}

void Singleplayer::SetRobberyInProgress(bool, int)
{
    Unbuilt("Singleplayer::SetRobberyInProgress");
}

void Singleplayer::AddWantedEscapeAnnounce(SceneObject&)
{
    Unbuilt("Singleplayer::AddWantedEscapeAnnounce");
}

void Singleplayer::RemoveWantedEscapeAnnounce(SceneObject&)
{
    Unbuilt("Singleplayer::RemoveWantedEscapeAnnounce");
}

void Singleplayer::UpdateWanted()
{
    Unbuilt("Singleplayer::UpdateWanted");
}

}
