#pragma once

#include "heists/business_robbery.h"

namespace game {

class ConsoleCopying;
class ConsoleHacking;

/// Data that is worth money: hack a console in the servers room, and wait there until all is copied.
class RobberBlueCorp : public BusinessRobbery {
public:
    enum Step : int { Hack = FirstStep, Hacked, CopyData, Copied, Escape };

    RobberBlueCorp();

    Ref<CustomTrigger> collectTrigger, exitTrigger; // the servers room; the foyer
    Ref<ConsoleHacking> consoleHacking;
    Ref<ConsoleCopying> consoleCopying;

private:
    void MakeZones() override;
    void Reset(bool offered) override;
    void TakePiece(SpecialObject &piece) override;
    void Begin() override;
    void OnObjectiveReached() override;
    void OnObjectiveLeft() override;
    void OnActionStopped() override;
    void OnZoneEntered(CustomTrigger &zone) override;
    void OnZoneLeft(CustomTrigger &zone) override;
    void OnCopsSpawned(CarAIPoliceChase &chase) override;
    bool ShowsCashBar() const override;
    void ShowConsoles(bool copying);
    void Copy(bool on);
    void SendFbi(std::size_t first);
    void SendFbiCar();
};

}
