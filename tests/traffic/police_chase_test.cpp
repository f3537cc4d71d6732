#include "player/character_info.h"
#include "support/street.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_path_find.h"
#include "traffic/car_ai_police_chase.h"

using namespace game;

namespace {

/// A police car between four walls, and somebody far away whom it hunts.
class PoliceChaseTest : public Street {
protected:
    PoliceChaseTest() : patrol(Park(107, {0, 3.2f, 40})), chase(*patrol.carAI->aiPoliceChase) {
        for (const auto &[place, size] : {std::pair{Vec3(0, 4, 3.4f), Vec3(6, 3, 0.4f)}, {{0, 4, -3.4f}, {6, 3, 0.4f}},
                 {{1.6f, 4, 0}, {0.4f, 3, 6}}, {{-1.6f, 4, 0}, {0.4f, 3, 6}}}) {
            SceneObject &wall = SceneObject::New("wall");
            wall.SetPosition(place + Vec3(0, 0, 40));
            wall.Add<BoxCollider>([size = size](BoxCollider &box) { box.SetSize(size); });
        }
        chase.OnCopsSpawnedEvent.Add(&chase, [this](CarAIPoliceChase *) { onFoot = true; });
        patrol.carAI->SetEnabled(true);
    }
    VehicleInfo &patrol;
    CarAIPoliceChase &chase;
    bool onFoot = false;
};

}

TEST_F(PoliceChaseTest, OfficersOfAWedgedCarGoOnFoot) {
    patrol.carAI->MakeCopOnDuty(&PlayerController::Instance->playerCharacterInfo->Object());
    patrol.carAI->aiPathFind->path.corners = {patrol.Position(), patrol.Position() + Vec3(4, 0, 0)}; // beside its door
    Pass(9);
    EXPECT_FALSE(onFoot);
    Pass(4);
    EXPECT_TRUE(onFoot) << "although it only crawls towards a place to which it cannot turn";
    EXPECT_FALSE(patrol.carAI->IsEnabled());
}
