#include "multiplayer/mp_characters_streamer.h"

namespace game {

void MPCharactersStreamer::DisableMpCharacterColliders() {
    Unbuilt("MPCharactersStreamer::DisableMpCharacterColliders");
}

void MPCharactersStreamer::OnPlayerEnterCharCollider(SceneObject &) {
    Unbuilt("MPCharactersStreamer::OnPlayerEnterCharCollider");
}

void MPCharactersStreamer::OnPlayerExitCharCollider(SceneObject &) {
    Unbuilt("MPCharactersStreamer::OnPlayerExitCharCollider");
}

void MPCharacterCollider::Disable(bool) { Unbuilt("MPCharacterCollider::Disable"); }

}
