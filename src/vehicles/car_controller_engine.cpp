/*
 * Picks gears from the speed, derives the revs, trims the torque for wheel slip and burns fuel.
 * The gear is the common thread: `ShiftGears` sets it together with its torque, `UpdateRevs`
 * places the speed within it, and traction control moves the torque between slipping and gripping.
 * The top speed is split into `NoOfGears` equal bands of `CurrentSpeed`, which is squared, so the
 * low gears cover more m/s than the high ones.
 */
#include "vehicles/car_controller.h"

#include "engine/physics.h"
#include "engine/time.h"
#include "player/the_player.h"
#include "ui/vehicle_fuel_ui.h"
#include "vehicles/vehicle_info.h"

#include <algorithm>
#include <cmath>

namespace game {

// Gearbox

float CarController::GearTorque(int gear) const {
    // With a full torque of 2000 and `m_Acceleration` 0.1, gears 0 and 1 give 400, the middle ones
    // 600 and the last one 2000.
    const float full = m_FullTorqueOverAllWheels;
    if (gear <= 1) return full / 10 + full * m_Acceleration;
    if (gear < NoOfGears - 1) return full / 5 + full * m_Acceleration;
    return full;
}

void CarController::EnterGear(int gear) {
    // Both torques restart together, so whatever traction control had gained or taken away is lost
    // with the shift.
    m_GearNum = gear;
    m_CurrentTorque = m_MaxGearTorque = GearTorque(gear);
}

float CarController::SpeedShare() const { return std::abs(CurrentSpeed / ConvertSpeed(m_Topspeed)); }

void CarController::ShiftGears() {
    const float share = SpeedShare(), gears = static_cast<float>(NoOfGears);
    const int before = m_GearNum;
    // Changes one gear a call at most, since both limits use the gear from before. With 7 gears,
    // gear 2 covers shares from 0.286 to 0.429: 0.25 shifts down, 0.45 shifts up, and a share
    // right on a limit stays.
    if (before >= 1 && share < static_cast<float>(before) / gears) EnterGear(before - 1);
    if (share > static_cast<float>(before + 1) / gears && m_GearNum < NoOfGears - 1 && !Reversing)
        EnterGear(m_GearNum + 1);
}

// Revs

void CarController::UpdateGearFactor() {
    const float gears = static_cast<float>(NoOfGears), gear = static_cast<float>(m_GearNum);
    // Eased rather than set, so that the revs glide after a shift instead of jumping.
    m_GearFactor = Lerp(m_GearFactor, InverseLerp(gear / gears, (gear + 1) / gears, SpeedShare()), Time::Delta() * 5);
}

void CarController::UpdateRevs() {
    UpdateGearFactor();
    const float gear = static_cast<float>(m_GearNum) / static_cast<float>(NoOfGears);
    // With a boundary of 1, gear 0 runs from 0 to 1 and gear 2 of 7 from 0.49 to 1. Half-way
    // through gear 2 the revs are therefore about 0.745.
    const float lower = m_RevRangeBoundary * (1 - (1 - gear) * (1 - gear)),
                upper = gear + m_RevRangeBoundary * (1 - gear);
    Revs = (1 - m_GearFactor) * lower + m_GearFactor * upper;
    UpdateFreeRevs();
    noGearRevs = Clamp(noGearRevs, -0.8f, 0.8f);
    if (Reversing && IsMotorcycle()) noGearRevs = Lerp(noGearRevs, Revs, Time::Delta() * 5);
    Revs = std::max(Revs, std::abs(noGearRevs));
}

/// Lets the engine rev where the speed alone gives it nothing to do: standing, or held by a brake.
void CarController::UpdateFreeRevs() {
    const float pace = Time::Step * m_Topspeed / 100;
    const auto change = [&](float against) { // `against`: revs as seen from the direction of the change
        const float factor = against < 0 ? 2.0f : against < 0.5f ? 4.0f : 1.0f;
        // The lower limit gets the revs off zero, where the product is zero too. Changes against
        // the present sign count double, and those below 0.5 fourfold.
        return Clamp(std::abs(noGearRevs) * pace * factor, 0.001f, 0.015f);
    };
    const auto settle = [&](float rate) { // to rest, not beyond: an idling engine would trill
        noGearRevs -= std::min(rate * pace, std::abs(noGearRevs)) * SignOrOne(noGearRevs);
    };

    if (multiplayerControlled) {
        if (!noGearReving)
            settle(0.5f);
        else if (m_GearNum >= 1)
            noGearRevs = Revs;
        else
            noGearRevs += change(noGearRevs);
        return;
    }
    noGearReving = false;
    if (vehicleInfo->GetFuel() <= 0) return;
    const bool held = Revs < 0.1f && AccelInput > 0 && (BrakeInput > 0 || HandBrakeInput > 0);
    if (Revs >= 0.001f && !held) {
        // Keeping the free revs equal to the real ones in gear gives them a matching start when
        // the car stops.
        if (m_GearNum >= 1)
            noGearRevs = Revs;
        else
            settle(0.5f);
    } else if (AccelInput > 0) {
        noGearRevs += change(noGearRevs);
        noGearReving = true;
    } else if (BrakeInput > 0) {
        noGearRevs -= change(-noGearRevs);
        noGearReving = true;
    } else {
        settle(1);
    }
}

// Traction control

void CarController::ApplyTractionControl() {
    if (multiplayerControlled) return;
    // The torque is shared but adjusted once for each driven wheel, so a car with four driven
    // wheels moves it four times a call.
    for (int i = 0; i < WheelCount(); ++i)
        if (IsDriven(i)) AdjustTorqueForSlip(selfDrive ? 0 : WheelAt(i).GetGround().forwardSlip);
}

void CarController::AdjustTorqueForSlip(float slip) {
    if (multiplayerControlled) return;
    const float change = 10 * m_TractionControl;
    if (slip >= m_SlipLimit && m_CurrentTorque >= 0) {
        m_CurrentTorque -= change;
        return;
    }
    if (m_CurrentTorque < m_MaxGearTorque && m_CurrentTorque != 0) {
        m_CurrentTorque += change;
        return;
    }
    if (m_CurrentTorque == 0) m_CurrentTorque = m_MaxGearTorque = GearTorque(m_GearNum);
    // Here `m_Acceleration` is an amount of torque, not a share. With grip the ceiling rises first
    // and later calls lift the torque to it.
    if (m_MaxGearTorque < m_FullTorqueOverAllWheels) m_MaxGearTorque += m_Acceleration;
}

// Fuel

void CarController::CalculateFuel() {
    // Standing still counts as 100 and costs 0.01 a second; a reading of 3000 costs 0.3, and
    // anything from 6000 up costs 0.6.
    constexpr float Fastest = 6000, Slowest = 100, MostPerSecond = 0.6f; // speeds as `CurrentSpeed`
    // A police car burns fuel when the player is a robber; a police helicopter does not.
    const bool free = vehicleInfo->IsPoliceVehicle() && (vehicleInfo->helicopter() || player::Team() != Team::Robbers);
    if (!free)
        vehicleInfo->SetFuel(
            vehicleInfo->GetFuel() - Time::Step * MostPerSecond * Clamp(CurrentSpeed, Slowest, Fastest) / Fastest);
    if (Time::Now() - m_LastFuelDisplayTime <= (vehicleInfo->GetFuel() <= 20 ? 0.2f : 1)) return;
    m_LastFuelDisplayTime = Time::Now();
    Tell(&VehicleFuelUI::UpdateCarFuel, vehicleInfo->GetFuel());
}

}
