#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// Stored values by key. Cheap to read. What one frame sets is written at its end, all of it or nothing, so that a
/// killed process never leaves a purchase without its price; outside a frame a value is written when its setter
/// returns. Each start and each end leave a copy, from which comes back what cannot be read any more.
class Settings {
public:
    enum class Kind { None, Int, Float, Text };
    enum class Trouble { None, Restored, PartlyLost, CannotBeSaved };

    /// Once, before the first scene; tests open a folder of their own. False: another program uses that folder.
    static bool Open(const std::string &folder);
    static void Close(); // all is written, and another program may have the folder

    static int GetInt(std::string_view key, int otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static Kind KindOf(std::string_view key);
    static bool Has(std::string_view key);
    static void Remove(std::string_view key);
    static void Clear();

    static Trouble TakeTrouble(); // what the player should be told, once

    /// What is set while it lives is written together.
    class Together {
    public:
        Together();
        ~Together();
        Together(const Together &) = delete;
    };

    /// While it lives, what is stored already stays as it is.
    class OnlyMissing {
    public:
        explicit OnlyMissing(bool on = true);
        ~OnlyMissing();
        OnlyMissing(const OnlyMissing &) = delete;

    private:
        bool before;
    };
};

/// Keys and passwords: a file of their own that only its owner can read, and no log.
class Secrets {
public:
    static std::string Get(std::string_view key);
    static void Set(std::string_view key, std::string_view value);
    static bool Has(std::string_view key);
    static void Remove(std::string_view key);
    static bool TakeLoss(); // some are gone for good, which the player should be told, once
};

}
