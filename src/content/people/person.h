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

/// Shows what a person wears in its simple form from afar.
class Clothes : public Component {
public:
    Ref<SkinnedRenderer> renderer;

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
