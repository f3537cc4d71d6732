#include "engine/settings.h"

#include "engine/log.h"
#include "engine/text.h"

#include <filesystem>

#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

namespace {

using Value = std::variant<std::int64_t, double, std::string>;

/// Values in a small database. All are kept in memory, so reading costs nothing; each change is written at once, in a
/// way that a killed process cannot damage.
class Store {
public:
    std::map<std::string, Value, std::less<>> values;

    ~Store() { Close(); }

    void Open(const std::string &path, bool ownerOnly) {
        Close();
        values.clear();
        owed.clear();
        unwritable = false;
        file = path;
        forOwnerOnly = ownerOnly;
        const bool existed = std::filesystem::exists(file);
        if (Connect(existed) && Read())
            KeepCopy();
        else
            SetAside();
    }

    void Close() {
        sqlite3_finalize(std::exchange(write, nullptr));
        sqlite3_finalize(std::exchange(erase, nullptr));
        sqlite3_close(std::exchange(database, nullptr));
    }

    void Set(std::string_view key, Value value) {
        auto old = values.find(key);
        if (old != values.end() && (onlyMissing || old->second == value)) return;
        if (old != values.end())
            old->second = value;
        else
            old = values.emplace(key, value).first;
        Keep(old->first);
    }

    void Remove(std::string_view key) {
        auto old = values.find(key);
        if (old == values.end()) return;
        const std::string gone = old->first;
        values.erase(old);
        Keep(gone);
    }

    void Clear() {
        values.clear();
        owed.clear();
        if (database) Execute("DELETE FROM stored");
    }

    void Flush() {
        if (!database) return;
        sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_FULL, nullptr, nullptr);
        std::error_code error;
        if (!std::filesystem::exists(Copy(), error)) KeepCopy(); // the first game has none from its start
    }

    bool onlyMissing = false;

private:
    bool Execute(const char *statement) {
        return sqlite3_exec(database, statement, nullptr, nullptr, nullptr) == SQLITE_OK;
    }

    /// False when the file is there but is no sound database.
    bool Connect(bool existed) {
        mode_t before = umask(forOwnerOnly ? 077 : 022);
        if (forOwnerOnly && std::filesystem::exists(file)) chmod(file.c_str(), 0600);
        int opened = sqlite3_open(file.c_str(), &database);
        sqlite3_busy_timeout(database, 1000);
        const bool sound = opened != SQLITE_OK || !existed || IsSound();
        if (opened == SQLITE_OK && sound) {
            Execute("PRAGMA journal_mode = WAL");
            Execute("PRAGMA synchronous = NORMAL"); // waits for the disk only when the log is folded in
            Execute("CREATE TABLE IF NOT EXISTS stored (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        }
        umask(before);
        if (!sound || IsDamage(sqlite3_errcode(database))) return false;
        // A wrong bit in its head may say that nobody can write it.
        const bool locked = opened == SQLITE_OK && sqlite3_db_readonly(database, "main") == 1;
        if (locked && existed && access(file.c_str(), W_OK) == 0) return false;
        if (opened != SQLITE_OK || locked || !Prepare()) {
            Log::Warning(
                "{} cannot be written ({}): changes last until the end of the program", file, sqlite3_errmsg(database));
            unwritable = true;
        }
        return true;
    }

    static bool IsDamage(int error) { return (error & 0xff) == SQLITE_NOTADB || (error & 0xff) == SQLITE_CORRUPT; }

    /// A shortened file opens without a complaint: only a look at all its pages, and at its table, tells.
    bool IsSound() {
        bool sound = false;
        sqlite3_stmt *answer = nullptr;
        int result = sqlite3_prepare_v2(database, "PRAGMA quick_check(1)", -1, &answer, nullptr);
        if (result == SQLITE_OK && (result = sqlite3_step(answer)) == SQLITE_ROW) sound = Text(answer, 0) == "ok";
        sqlite3_finalize(answer);
        const int reason = result & 0xff;
        if (!sound) // being in use or out of reach is no damage
            return reason == SQLITE_BUSY || reason == SQLITE_LOCKED || reason == SQLITE_CANTOPEN ||
                   reason == SQLITE_PERM || reason == SQLITE_READONLY || reason == SQLITE_IOERR;
        result = sqlite3_prepare_v2(database, "SELECT key, value FROM stored", -1, &answer, nullptr);
        sqlite3_finalize(answer);
        return result != SQLITE_ERROR && !IsDamage(result);
    }

    bool Prepare() {
        return sqlite3_prepare_v2(database, "REPLACE INTO stored VALUES (?, ?)", -1, &write, nullptr) == SQLITE_OK &&
               sqlite3_prepare_v2(database, "DELETE FROM stored WHERE key = ?", -1, &erase, nullptr) == SQLITE_OK;
    }

    /// Reads what is readable: behind a damaged place too, by coming from the other end.
    bool Read() {
        disordered = false;
        bool sound = ReadRows("SELECT key, value FROM stored ORDER BY key");
        if (!sound && !disordered) ReadRows("SELECT key, value FROM stored ORDER BY key DESC");
        return sound;
    }

    bool ReadRows(const char *query) {
        sqlite3_stmt *rows = nullptr;
        int result = sqlite3_prepare_v2(database, query, -1, &rows, nullptr);
        std::set<std::string> seen; // a turned bit in a key can hide its row, which is then written twice
        if (result == SQLITE_OK) {
            while ((result = sqlite3_step(rows)) == SQLITE_ROW) {
                std::string key = Text(rows, 0);
                disordered = disordered || !seen.insert(key).second || key < *seen.rbegin();
                switch (sqlite3_column_type(rows, 1)) {
                case SQLITE_INTEGER:
                    values[key] = sqlite3_column_int64(rows, 1);
                    break;
                case SQLITE_FLOAT:
                    values[key] = sqlite3_column_double(rows, 1);
                    break;
                case SQLITE_TEXT:
                    values[key] = Text(rows, 1);
                    break;
                default:
                    break; // nothing that was ever written
                }
            }
        }
        sqlite3_finalize(rows);
        return !disordered && !IsDamage(result);
    }

    std::string Copy() const { return file + ".copy"; }

    /// Made at each start, for the day when the file itself can't be read.
    void KeepCopy() {
        if (values.empty() || unwritable) return;
        const std::string fresh = Copy() + ".new";
        std::error_code error;
        std::filesystem::remove(fresh, error);
        const mode_t before = umask(forOwnerOnly ? 077 : 022);
        const bool made = Execute(("VACUUM INTO '" + Replace(fresh, "'", "''") + "'").c_str());
        umask(before);
        if (made) std::filesystem::rename(fresh, Copy(), error);
    }

    /// Begins a new file with what could be read of the damaged one, which is kept beside it.
    void SetAside() {
        if (database && values.empty()) Read();
        Close();
        const std::size_t readable = values.size();
        std::error_code error;
        if (std::filesystem::exists(Copy(), error) && sqlite3_open(Copy().c_str(), &database) == SQLITE_OK) {
            auto newer = std::exchange(values, {});
            Read();
            for (auto &[key, value] : newer)
                values[key] = value;
        }
        Close();

        std::string aside = file + ".damaged";
        for (int i = 2; std::filesystem::exists(aside, error); i++)
            aside = fmt::format("{}.damaged{}", file, i);
        std::filesystem::rename(file, aside, error);
        for (const char *part : {"-wal", "-shm"})
            std::filesystem::remove(file + part, error);
        Log::Warning(
            "{} was damaged: {} values could be kept, {} more come from the last start; the old file is now {}", file,
            readable, values.size() - readable, aside);
        Begin();
        KeepCopy();
    }

    /// A new file from memory.
    void Begin() {
        owed.clear();
        if (!Connect(false)) return;
        Execute("BEGIN");
        for (const auto &[key, value] : values)
            Write(key);
        Execute("COMMIT");
    }

    /// What could not be written is written with the next that can.
    void Keep(const std::string &key) {
        if (!write || unwritable) return;
        int result = Write(key);
        if (IsDamage(result)) {
            Log::Warning("{} was damaged while the game ran", file);
            Close();
            std::error_code error;
            std::filesystem::rename(file, file + ".damaged", error);
            for (const char *part : {"-wal", "-shm"})
                std::filesystem::remove(file + part, error);
            return Begin();
        }
        if (result != SQLITE_DONE) {
            if (owed.empty()) Log::Error("{} could not be written: {}", file, sqlite3_errmsg(database));
            owed.insert(key);
            return;
        }
        owed.erase(key);
        while (!owed.empty() && Write(*owed.begin()) == SQLITE_DONE)
            owed.erase(owed.begin());
    }

    /// As it is in memory now: there or gone.
    int Write(const std::string &key) {
        const auto value = values.find(key);
        sqlite3_stmt *statement = value == values.end() ? erase : write;
        Bind(statement, 1, key);
        if (value != values.end()) {
            if (auto *whole = std::get_if<std::int64_t>(&value->second))
                sqlite3_bind_int64(statement, 2, *whole);
            else if (auto *real = std::get_if<double>(&value->second))
                sqlite3_bind_double(statement, 2, *real);
            else
                Bind(statement, 2, std::get<std::string>(value->second));
        }
        const int result = sqlite3_step(statement);
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
        return result;
    }

    static void Bind(sqlite3_stmt *statement, int place, const std::string &text) {
        sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    }

    static std::string Text(sqlite3_stmt *rows, int column) {
        auto *text = reinterpret_cast<const char *>(sqlite3_column_text(rows, column));
        return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(rows, column))) : std::string();
    }

    std::string file;
    bool forOwnerOnly = false, unwritable = false, disordered = false;
    std::set<std::string> owed; // keys whose last change is not on the disk
    sqlite3 *database = nullptr;
    sqlite3_stmt *write = nullptr, *erase = nullptr;
};

Store &Ordinary() {
    static Store store;
    return store;
}

Store &Secret() {
    static Store store;
    return store;
}

}

void Settings::Open(const std::string &folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    Ordinary().Open(folder + "/settings.db", false);
    Secret().Open(folder + "/secrets.db", true);
}

int Settings::GetInt(std::string_view key, int otherwise) {
    auto found = Ordinary().values.find(key);
    if (found == Ordinary().values.end()) return otherwise;
    auto *whole = std::get_if<std::int64_t>(&found->second);
    return whole ? static_cast<int>(*whole) : otherwise;
}

float Settings::GetFloat(std::string_view key, float otherwise) {
    auto found = Ordinary().values.find(key);
    if (found == Ordinary().values.end()) return otherwise;
    auto *real = std::get_if<double>(&found->second);
    return real ? static_cast<float>(*real) : otherwise;
}

std::string Settings::GetText(std::string_view key, std::string_view otherwise) {
    auto found = Ordinary().values.find(key);
    auto *text = found == Ordinary().values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return text ? *text : std::string(otherwise);
}

void Settings::SetInt(std::string_view key, int value) { Ordinary().Set(key, std::int64_t(value)); }
void Settings::SetFloat(std::string_view key, float value) { Ordinary().Set(key, double(value)); }
void Settings::SetText(std::string_view key, std::string_view value) { Ordinary().Set(key, std::string(value)); }

Settings::Kind Settings::KindOf(std::string_view key) {
    auto found = Ordinary().values.find(key);
    if (found == Ordinary().values.end()) return Kind::None;
    constexpr std::array kinds{Kind::Int, Kind::Float, Kind::Text};
    return kinds.at(found->second.index());
}

bool Settings::Has(std::string_view key) { return Ordinary().values.contains(key); }
void Settings::Remove(std::string_view key) { Ordinary().Remove(key); }
void Settings::Clear() { Ordinary().Clear(); }

void Settings::Flush() {
    Ordinary().Flush();
    Secret().Flush();
}

Settings::OnlyMissing::OnlyMissing(bool on) : before(std::exchange(Ordinary().onlyMissing, on)) {}
Settings::OnlyMissing::~OnlyMissing() { Ordinary().onlyMissing = before; }

std::string Secrets::Get(std::string_view key) {
    auto found = Secret().values.find(key);
    auto *text = found == Secret().values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return text ? *text : std::string();
}

void Secrets::Set(std::string_view key, std::string_view value) { Secret().Set(key, std::string(value)); }
bool Secrets::Has(std::string_view key) { return Secret().values.contains(key); }
void Secrets::Remove(std::string_view key) { Secret().Remove(key); }

}
