/*
 * Builds the one root object that holds the character generator, the maker of preview pictures and
 * the characters' manager, then has the cast added to it. The root survives scene changes, and the
 * picture camera and light, being its children, stay with it.
 */
#include "content/scenes/game_scene.h"

#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/preview_generator.h"
#include "content/people/casting.h"
#include "core/layers.h"
#include "engine/graphics.h"

namespace content {

void BuildCharacterScene(Scene &scene) {
    SceneObject &root = SceneObject::New("Characters", nullptr, &scene);
    root.Add<CharacterGenerator>();
    root.Add<PreviewGenerator>([&](PreviewGenerator &generator) {
        SceneObject &camera = root.AddChild("Picture camera"), &light = root.AddChild("Picture light");
        camera.SetActive(false);
        light.SetActive(false);
        generator.previewCamera = camera.Add<Camera>([](Camera &eye) { eye.nearPlane = 0.02f; });
        generator.previewLight = light;
        light.Add<Light>([](Light &sun) {
            sun.kind = Light::Kind::Parallel;
            // Limited to the pictures' layer, so that it does not light the other layers.
            sun.layers = Bit(layer::Pictures);
        });
    });
    root.Add<CharactersManager>();
    CastCharacters(root);
    root.SurviveSceneChanges();
}

}
