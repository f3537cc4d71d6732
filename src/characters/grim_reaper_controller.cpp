#include "characters/grim_reaper_controller.h"

namespace game {

void GrimReaperController::GetHit(float, bool) { Unbuilt("GrimReaperController::GetHit"); }

void GrimReaperController::OnStateUpdateReceived() { Unbuilt("GrimReaperController::OnStateUpdateReceived"); }

void GrimReaperController::OnMultiplayerGiveDamage() { Unbuilt("GrimReaperController::OnMultiplayerGiveDamage"); }

void GrimReaperController::CandyFoundPause() { Unbuilt("GrimReaperController::CandyFoundPause"); }

}
