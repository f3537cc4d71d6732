#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

/// Things with an address, made or loaded in the background, shared and counted.
class Assets {
public:
    /// The maker runs in another thread and must not touch scene objects.
    template <class T> static void Register(const std::string &address, std::function<std::shared_ptr<T>()> make) {
        RegisterAny(address, [make = std::move(make)] { return std::static_pointer_cast<void>(make()); });
    }
    static bool Exists(std::string_view address);

    /// The answer arrives in the game's thread, inside the call when the asset is there already; none when it failed.
    template <class T> static void Load(std::string_view address, std::function<void(std::shared_ptr<T>)> loaded) {
        LoadAny(address,
            [loaded = std::move(loaded)](std::shared_ptr<void> asset) { loaded(std::static_pointer_cast<T>(asset)); });
    }
    /// At once, for what is small.
    template <class T> static std::shared_ptr<T> Get(std::string_view address) {
        return std::static_pointer_cast<T>(GetAny(address));
    }
    static void DropUnused();

private:
    using Any = std::shared_ptr<void>;
    static void RegisterAny(const std::string &address, std::function<Any()> make);
    static void LoadAny(std::string_view address, std::function<void(Any)> loaded);
    static Any GetAny(std::string_view address);
};

}
