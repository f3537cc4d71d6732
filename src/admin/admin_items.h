#pragma once

#include "core/game.h"

/// What the lists of the administration panel are made of. Each tells the panel that it was touched.
namespace game {

class ASpawnVehicleItem : public Component {
public:
    Ref<UiRect> rectTransform;
    Ref<Image> preview, waiting; // the second one shows until there is a picture
    int modelId = 0;
    void ItemSelected();
};

class AVehicleColorItem : public Component {
public:
    Ref<UiRect> rectTransform;
    Ref<Image> colorImage;
    int colorId = 0;
    void ItemSelected();
};

class MovieCameraPoseRow : public Component {
public:
    int id = 0; // of the pose
    Ref<UiRect> rect;
    Ref<Label> loadText;
    Ref<SceneObject> moveButton;

    void UpdateRowId(int id);
    void LoadPose(); // starts the camera when it must
    void DeletePose();
    void MovePose();
};

}
