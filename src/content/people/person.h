#pragma once

#include "content/people/look.h"

#include "engine/animation.h"
#include "engine/graphics.h"

namespace content {

/// What a built person consists of.
struct Person {
    SceneObject *model; // child of the root, looks along z with the feet at its origin; carries the animator
    Animator *animator; // plays `PersonPlan`; its bones are below the model, by name and number
    SkinnedRenderer *renderer;
};

/// Builds skeleton, animator and renderer below a character's root. Others add the game's components to root and model.
Person BuildPerson(SceneObject &root, Build build);
Person BuildPerson(SceneObject &root, const PersonLook &look);

/// Puts skin and clothes on, at once when somebody else looks the same, else as soon as they are made beside the game.
/// The renderer is one of `BuildPerson`, of the same build.
void DressPerson(SkinnedRenderer &renderer, const PersonLook &look);

struct Wardrobe;

/// Holds what a person wears, and shows its simple form from afar.
class Clothes : public Component {
public:
    Ref<SkinnedRenderer> renderer;
    std::shared_ptr<Wardrobe> wardrobe; // shared by all who look the same

    void PutOn(); // unless it is still being made

private:
    void OnCreated() override;
    void ChangeForm(int level);
    void OnDressed(); // as one of the game's characters

    std::shared_ptr<Mesh> near; // while the far form shows
};

/// Lets the feet go as fast as the person really moves, backwards too.
class StepPace : public Component {
public:
    Ref<Animator> animator;

private:
    void OnEnabled() override;
    void OnFrame() override;

    Vec3 last = Zero;
    float speed = 0; // forward, metres a second
    bool known = false;
};

}
