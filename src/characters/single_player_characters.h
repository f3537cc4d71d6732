/*
 * Declares the component that holds the player's crew and lets other code reach it through one
 * shared Instance. Singleplayer has the crew created for a team in SetPlayerTeam and deleted in
 * ChangePlayerTeam. In between it heals the members through playerCharacters, calls AskForHelp
 * when the player is hurt or hits somebody, and asks LootOfPlayer how a robbery ended.
 */
#pragma once

#include "core/game.h"

namespace game {

class AICharacter;
class CharacterInfo;
class Player3RDCharacter;
class VehicleInfo;

/// The player's crew: the member he controls and the teammates.
class SinglePlayerCharacters : public Component {
public:
    // Singleplayer dereferences this without a null check when it heals, asks for help or reads
    // the loot, so it must be set before the first of these.
    static inline Ref<SinglePlayerCharacters> Instance;
    static constexpr float SharesWithin = 100; // metres from the player

    std::vector<Ref<SceneObject>> robberSpawns, copSpawns;
    int spawnCursor = 0;
    // Entries can be empty, so test each before use. The controlled member is in here too, and
    // code meant for teammates has to skip him, as RegenerateHealth does.
    std::vector<Ref<Player3RDCharacter>> playerCharacters; // in the order of the stored characters
    std::vector<Ref<CharacterInfo>> playerEnemies;

    void CreatePlayerCharacters(Team team);
    void DeletePlayerCharacters();
    void TakeControl(Player3RDCharacter &member);
    bool AvailableForControl(Player3RDCharacter &member) const;
    int AvailableForControlCount() const;
    bool CharactersReady() const;
    void RespawnPlayerCharacters(Vec3 position);
    void RespawnPlayerCharacter(Player3RDCharacter &member, Vec3 position, bool streamIn);
    void ForceUpdateTeammates();
    Player3RDCharacter *GetPlayer3RDCharacter(AICharacter *brain) const;
    int GetCharacterId(Player3RDCharacter *member) const;
    int GetCharacterId(AICharacter *brain) const;
    bool IsTeammate(SceneObject *object) const;
    // Singleplayer passes the player's object as the victim both when he is hurt and when he hits
    // somebody; in the second case the attacker argument is the character he hit.
    void AskForHelp(SceneObject *victim, CharacterInfo *attacker);
    void PutTeammateInVehicle(CharacterInfo &member, VehicleInfo &vehicle, int seat);
    int GetVehicleFreePassengerSeat(AICharacter *brain, VehicleInfo &vehicle) const;
    bool CarStays() const; // the player's: nobody is about to drive off
    void WaterDamage();
    void GiveMoneyToNearbyTeammates(int amount, float radius);
    std::vector<int> ShareHeistMoneyWithNearbyTeammates(std::vector<int> &totals, int amount, float radius);
    int GetNearbyTeammatesCount(float radius) const;
    void RewardEveryoneHeistMoney();
    int LootOfPlayer() const; // dollars that he carries, of all robberies

private:
    void OnCreated() override;
    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;

    void ConfigControlled(Player3RDCharacter &member);
    void HandOver(Player3RDCharacter &previous, Player3RDCharacter &next);
    void PlaceName(Player3RDCharacter &member);
    void FindTeammateSpawn(Vec3 position, Team team, Vec3 &place, Vec3 &angles);
    void OnControlledEnterVehicle(VehicleInfo *vehicle, int seat);
    void OnControlledExitVehicle(VehicleInfo *vehicle);
    void TakeOutOfVehicle(Player3RDCharacter &member, bool spawn);
    void GetOutToFight();
    bool ThrowOffCrashedBike(VehicleInfo *vehicle, Player3RDCharacter &member);
    Routine RagdollRecovery(Ref<Player3RDCharacter> member);
    bool IsNearbyTeammate(int index, float radius) const;

    float carStands = 0; // seconds since it last rolled, or somebody got in
};

}
