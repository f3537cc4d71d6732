#pragma once

#include "core/game.h"

namespace game {

class MPCharactersStreamer : public Component {
public:
    void DisableMpCharacterColliders();
    void OnPlayerEnterCharCollider(SceneObject &object);
    void OnPlayerExitCharCollider(SceneObject &object);
};

/// The solid body of another player's character.
class MPCharacterCollider : public Component {
public:
    void Disable(bool withTimer);
};

}
