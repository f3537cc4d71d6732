#include "content/scenes/game_scene.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/preview_generator.h"
#include "content/people/casting.h"

namespace content {

void BuildCharacterScene(Scene &scene) {
    SceneObject &root = SceneObject::New("Characters", nullptr, &scene);
    root.Add<CharacterGenerator>();
    root.Add<PreviewGenerator>();
    root.Add<CharactersManager>();
    CastCharacters(root);
    root.SurviveSceneChanges();
}

}
