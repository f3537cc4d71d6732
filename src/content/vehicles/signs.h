#pragma once

#include "core/game.h"
#include "engine/mesh.h"

#include <memory>
#include <string>

namespace content {

using namespace game;

/// Writing on vehicles: number plates and the names of the services, all in one picture.
class Signs {
public:
    struct Place { // in the picture
        Vec2 low, high;
        float shape; // width divided by height
    };
    /// The same text is written once. Without a ground the letters stand on what is behind them.
    static Place Write(const std::string &text, Color ink, Color ground = colors::Clear);
    static Place Chequers(); // two rows, black and yellow
    static std::shared_ptr<Material> Paint();

private:
    Signs();
    static Signs &Get();
    Place Reserve(int wide);

    std::shared_ptr<Texture> picture;
    std::shared_ptr<Material> material;
    std::map<std::string, Place> written;
    int nextX = 0, nextY = 0;
};

}
