#include "multiplayer/mp_floating_nickname.h"

namespace game {

void MPFloatingNickname::UpdateNameTag(const std::string &) { Unbuilt("MPFloatingNickname::UpdateNameTag"); }
void MPFloatingNickname::SetNameColor(Color) { Unbuilt("MPFloatingNickname::SetNameColor"); }
void MPFloatingNickname::UpdateHealth(float) { Unbuilt("MPFloatingNickname::UpdateHealth"); }
void MPFloatingNickname::UpdateArmour(float) { Unbuilt("MPFloatingNickname::UpdateArmour"); }
void MPFloatingNickname::SetDrugged(bool) { Unbuilt("MPFloatingNickname::SetDrugged"); }
void MPFloatingNickname::SetActive(bool) { Unbuilt("MPFloatingNickname::SetActive"); }
void MPFloatingNickname::UpdatePosition(Vec3, Vec3, bool, bool, bool) { Unbuilt("MPFloatingNickname::UpdatePosition"); }

}
