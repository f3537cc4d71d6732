#pragma once

#include "content/scenes/kit.h"

namespace game {
class PlayersDialogs;
}

/// Dialogs about the other players, each in a file of its own. They lie on one layer, of which one shows at a time.
namespace content {

void MakeChat(GameScene &game); // and the list of deaths
void MakePlayersDialogs(GameScene &game);
void MakeSupplies(GameScene &game);

/// Makes a dialog on the layer, later ones over earlier ones.
using PlayersDialogPart = PartOf<SceneObject, PlayersDialogs>;

/// A key beside a dialog's upper corner, outside of it.
Button &KeyBeside(SceneObject &dialog, const char *name, icons::Icon icon, bool left);

}
