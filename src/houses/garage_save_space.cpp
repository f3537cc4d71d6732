#include "houses/garage_save_space.h"

namespace game {

void GarageSaveSpace::OnStart() {}
void GarageSaveSpace::OnTriggerEnter(Collider &) {}
void GarageSaveSpace::OnFrame() { Unbuilt("GarageSaveSpace::OnFrame"); }

}
