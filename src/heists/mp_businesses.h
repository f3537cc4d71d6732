#pragma once

#include "heists/business_fittings.h"
#include "heists/display_cases.h"

#include <optional>

namespace game {

class ConsoleCopying;
class ConsoleHacking;
class MPHeist;
struct MPObject;

/// The robbery of one business online, as one sees it there. The server decides everything: this marks the business in
/// which the player stands, tells him how the robbery goes, and shows the pieces in the states that the server gives.
///
/// Its zones and the objective button tell it "OnCustomTriggerEnter", "OnCustomTriggerExit" and "OnButtonPress".
class MPBusinessHeist : public Business {
public:
    struct Notice {
        int step;
        const char *title, *text;
        float seconds;
        bool goesOn = false; // to the next step by itself, so that it is told once
    };
    Ref<MPHeist> heistInfo;

    // From the registry and the shared objects
    void StartHeist();
    void OnObjectiveReached(); // for its crew only; also the end
    virtual void OnHeistReset();
    void ElementStatusChanged(int element);

    virtual std::optional<Vec3> NextWork() const = 0; // where its crew has something to do
    bool ClerksHide() const { return terms.clerksHide; }
    void HearMoney(bool piece); // the player takes some

protected:
    struct Terms {
        const char *begins;
        std::vector<Notice> notices;
        bool clerksHide = true;
    };
    explicit MPBusinessHeist(Terms terms) : terms(std::move(terms)) {}
    void OnSetUp() override;

    virtual void ShowPiece(SceneObject &piece, MPObject &state) = 0;
    virtual void OnCrewInside(bool) {} // the player belongs to it, and may work here
    bool PlayerMayRob() const;         // now
    int StatusOf(int element) const;

private:
    void OnStart() override;
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void PoseClerks(OtherAnimation pose);

    const Terms terms;
};

/// Casino and bank: a vault that is blown open.
class MPVaultHeist : public MPBusinessHeist {
public:
    MPVaultHeist();
    std::optional<Vec3> NextWork() const override;
    void OnHeistReset() override; // who stands in the vault is put out

private:
    void ShowPiece(SceneObject &piece, MPObject &state) override;
    Routine CountDown();
    Routine Land();
    RoutineHandle fuse;
};

/// Shops: some have a safe that is drilled open, some glass cases. What the player does at a case is only asked for.
class MPShopHeist : public MPBusinessHeist {
public:
    DisplayCases cases;
    Ref<CustomTrigger> currentGlassTrigger; // before which case the player stands
    std::optional<Vec3> NextWork() const override;

protected:
    struct Parts {
        int firstOfSafe = 0; // 0: it has none
        DrilledSafe::DoorTurn safeDoor{};
        pieces::Cases cases{};
        int command = 0; // to the server, about a case
    };
    MPShopHeist(Terms terms, Parts parts) : MPBusinessHeist(std::move(terms)), parts(parts), safe(parts.safeDoor) {}
    virtual void LayDrill(DrilledSafe &drilled) { drilled.LayDrill(places.plantDrillObjective); }

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnCrewInside(bool inside) override;
    void ShowPiece(SceneObject &piece, MPObject &state) override;
    void ShowSafe(SceneObject &piece, const MPObject &state);
    void OnCustomTriggerEnter(std::vector<Ref<SceneObject>> who);
    void OnCustomTriggerExit(std::vector<Ref<SceneObject>> who);
    void OnButtonPress();
    void UpdateButton();
    void LeaveCase();

    const Parts parts;
    DrilledSafe safe;
    RoutineHandle safeDoorRoutine;
};

class MPBetCenterHeist : public MPShopHeist {
public:
    MPBetCenterHeist();
};

class MPJewelryStoreHeist : public MPShopHeist {
public:
    MPJewelryStoreHeist();

private:
    void LayDrill(DrilledSafe &drilled) override;
};

class MPWatchShopHeist : public MPShopHeist {
public:
    MPWatchShopHeist();
};

class MPGasStoreHeist : public MPBusinessHeist {
public:
    MPGasStoreHeist();
    std::optional<Vec3> NextWork() const override;

private:
    void ShowPiece(SceneObject &piece, MPObject &state) override;
    Till registers[2];
};

class MPBlueCorpHeist : public MPBusinessHeist {
public:
    MPBlueCorpHeist();
    std::optional<Vec3> NextWork() const override;

private:
    void ShowPiece(SceneObject &piece, MPObject &state) override;
};

/// A police station. Cops are safe in it until it is raided.
class MPDeathWishHeist : public MPBusinessHeist {
public:
    MPDeathWishHeist();
    std::optional<Vec3> NextWork() const override;
    bool InProgress() const; // also while its crew escapes

private:
    void ShowPiece(SceneObject &piece, MPObject &state) override;
};

}
