/*
 * Checks what the heists manager tells the two sides of each robbery, and how jewels are cut out
 * of a mesh. Small recorder components stand where the robberies would be and write down the
 * messages they get as one string, so a test compares the whole history at once. The last test
 * needs no manager: it takes triangles out of a tiny mesh through the display cases.
 */
#include "engine/graphics.h"
#include "engine/mesh.h"
#include "heists/display_cases.h"
#include "heists/heists_manager.h"
#include "player/game_manager.h"
#include "support/world.h"
#include "world/small_components.h"

using namespace game;

namespace {

/// Notes what a robbery is told.
class Side : public Component {
public:
    // One character for each message, in order of arrival: plus for available, minus for
    // unavailable, x for ended by force, and a digit for a piece.
    std::string told;

private:
    void OnSetUp() override {
        Receive("MakeHeistAvailable", &Side::Open);
        Receive("MakeHeistUnavailable", &Side::Close);
        Receive("ForceEndHeist", &Side::End);
        Receive("OnElementCreated", &Side::Take);
    }
    void Open() { told += '+'; }
    void Close() { told += '-'; }
    void End() { told += 'x'; }
    // Gives one readable digit only for ids from 0 to 9; the tests use 4, 5 and 7.
    void Take(Ref<SpecialObject> element) { told += static_cast<char>('0' + element->elementId); }
};

class HeistsManagerTest : public World {
protected:
    HeistsManagerTest() {
        SceneObject &asleep = SceneObject::New("asleep");
        asleep.SetActive(false);
        // The instance is set by hand and its object stays inactive; the tests themselves use
        // nothing of it but the player's team.
        GameManager::Instance = game = &asleep.Add<GameManager>();
        manager = &SceneObject::New("manager").Add<HeistsManager>();
        for (int i = 0; i < 3; ++i) {
            robbers.push_back(&SceneObject::New("robbers").Add<Side>());
            cops.push_back(&SceneObject::New("cops").Add<Side>());
            // The place in this list is the heist id, so robbers[i] and cops[i] hear what concerns
            // heist i.
            manager->heists.push_back({false, robbers.back()->Object(), cops.back()->Object()});
        }
    }
    GameManager *game = nullptr;
    HeistsManager *manager = nullptr;
    std::vector<Side *> robbers, cops;
};

}

TEST_F(HeistsManagerTest, OneMissionAtATimeForCopsAnyNumberForRobbers) {
    game->playerTeam = Team::Cops;
    manager->OnHeistStarted(1);
    // For a cop, starting heist 1 closes 0 and 2, while the running one is told nothing. Its end
    // opens all three again.
    EXPECT_EQ(cops[0]->told + "," + cops[1]->told + "," + cops[2]->told, "-,,-");
    manager->OnHeistEnded();
    EXPECT_EQ(cops[0]->told + "," + cops[1]->told + "," + cops[2]->told, "-+,+,-+");
    game->playerTeam = Team::Robbers;
    manager->OnHeistStarted(2);
    EXPECT_EQ(robbers[0]->told + robbers[1]->told + robbers[2]->told, "");
    manager->OnPlayerChangeTeam();
    manager->OnPlayerChangeTeam();
    // Heists 1 and 2 were started and 0 never was. Both changes of team end the two, hence two
    // marks for each.
    EXPECT_EQ(robbers[0]->told + "," + robbers[1]->told + "," + robbers[2]->told, ",xx,xx")
        << "what ever ran is ended each time";
}

TEST_F(HeistsManagerTest, PiecesReachWhoeverComesLater) {
    game->playerTeam = Team::Robbers;
    const auto piece = [](int heist, int element) -> SpecialObject & {
        return SceneObject::New("piece").Add<SpecialObject>([&](SpecialObject &made) {
            made.heistId = heist;
            made.elementId = element;
        });
    };
    SpecialObject &door = piece(1, 4), &safe = piece(1, 5), &other = piece(0, 7);
    for (SpecialObject *one : {&door, &safe, &other})
        manager->HeistElementCreated(*one);
    EXPECT_EQ(robbers[1]->told, "45");
    manager->HeistElementUnloaded(door);
    // The door has been unloaded, so of heist 1 only the safe is left to report. The next call is
    // for the other side and must add nothing to the cops' string.
    manager->ReloadHeistElements(1, HeistsManager::CopSide);
    manager->ReloadHeistElements(1, 0);
    EXPECT_EQ(cops[1]->told, "5");
    EXPECT_EQ(cops[0]->told, "");
}

TEST_F(HeistsManagerTest, WhatIsTakenFromACaseIsCutOutOfTheMesh) {
    DisplayCases cases;
    Mesh jewels;
    // No two triangles share a corner, so the first corner divided by three names the triangle,
    // and the whole mesh reads 0123.
    for (int i = 0; i < 4; ++i)
        jewels.AddTriangle(3 * i, 3 * i + 1, 3 * i + 2);
    for (int glass = 0; glass < 2; ++glass) {
        GlassData data;
        // A position in the mesh's list of corners: the first jewel of the second case starts at 3
        // * (2 * 1 + 0) = 6.
        for (int jewel = 0; jewel < 2; ++jewel)
            data.jewellery.push_back({.triIndex = 3 * (2 * glass + jewel), .triCount = 3, .cashValue = 100});
        cases.jewelleryData.push_back(data);
    }
    cases.Restore();
    const auto left = [&] {
        std::string corners;
        for (std::size_t i = 0; i < jewels.parts[0].size(); i += 3)
            corners += std::to_string(jewels.parts[0][i] / 3);
        return corners;
    };
    cases.RemoveMesh(jewels, DisplayCases::Jewel, 0, 1);
    EXPECT_EQ(left(), "023");
    // This jewel was noted at position 9, but with one triangle gone it now lies at 6. Cutting at
    // the noted place would miss it.
    cases.RemoveMesh(jewels, DisplayCases::Jewel, 1, 1);
    EXPECT_EQ(left(), "02");
    cases.RemoveMesh(jewels, DisplayCases::Jewel, 0, 0);
    EXPECT_EQ(left(), "2") << "the second case's first jewel";
    // Four jewels at 100 each: cutting them out of the mesh does not lower what the cases are
    // worth.
    EXPECT_EQ(cases.Worth(), 400);
}
