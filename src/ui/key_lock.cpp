/*
 * Counts locks on the group of each object, so that waits may overlap and each takes back only its
 * own.
 */
#include "ui/key_lock.h"

#include "engine/ui.h"

namespace game {

void KeyLock::Add(SceneObject &object) {
    UiGroup *group = object.Get<UiGroup>();
    if (!group) group = &object.Add<UiGroup>();
    ++group->locks;
    locked.emplace_back(group);
}

KeyLock::~KeyLock() {
    for (const Ref<UiGroup> &group : locked)
        if (group) --group->locks;
}

}
