#include "engine/settings.h"

#include "engine/log.h"

#include <filesystem>

#include <sqlite3.h>
#include <sys/stat.h>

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
        file = path;
        forOwnerOnly = ownerOnly;
        if (Connect() && Read()) return;
        SetAside();
    }

    void Close() {
        sqlite3_finalize(std::exchange(write, nullptr));
        sqlite3_finalize(std::exchange(erase, nullptr));
        sqlite3_close(std::exchange(database, nullptr));
    }

    void Set(std::string_view key, Value value) {
        auto old = values.find(key);
        if (old != values.end() && old->second == value) return;
        if (old != values.end())
            old->second = value;
        else
            old = values.emplace(key, value).first;
        Write(old->first, old->second);
    }

    void Remove(std::string_view key) {
        auto old = values.find(key);
        if (old == values.end()) return;
        if (erase) {
            Bind(erase, 1, old->first);
            Run(erase);
        }
        values.erase(old);
    }

    void Clear() {
        values.clear();
        if (database) Execute("DELETE FROM stored");
    }

    void Flush() {
        if (database) sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_FULL, nullptr, nullptr);
    }

private:
    bool Execute(const char *statement) {
        return sqlite3_exec(database, statement, nullptr, nullptr, nullptr) == SQLITE_OK;
    }

    /// False when the file is there but is no sound database.
    bool Connect() {
        mode_t before = umask(forOwnerOnly ? 077 : 022);
        if (forOwnerOnly && std::filesystem::exists(file)) chmod(file.c_str(), 0600);
        int opened = sqlite3_open(file.c_str(), &database);
        if (opened == SQLITE_OK) {
            sqlite3_busy_timeout(database, 1000);
            Execute("PRAGMA journal_mode = WAL");
            Execute("PRAGMA synchronous = NORMAL"); // waits for the disk only when the log is folded in
            Execute("CREATE TABLE IF NOT EXISTS stored (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        }
        umask(before);
        int error = sqlite3_errcode(database);
        if (error == SQLITE_NOTADB || error == SQLITE_CORRUPT) return false;
        if (opened != SQLITE_OK || sqlite3_db_readonly(database, "main") == 1 || !Prepare()) {
            Log::Warning(
                "{} cannot be written ({}): changes last until the end of the program", file, sqlite3_errmsg(database));
            unwritable = true;
        }
        return true;
    }

    bool Prepare() {
        return sqlite3_prepare_v2(database, "REPLACE INTO stored VALUES (?, ?)", -1, &write, nullptr) == SQLITE_OK &&
               sqlite3_prepare_v2(database, "DELETE FROM stored WHERE key = ?", -1, &erase, nullptr) == SQLITE_OK;
    }

    /// Reads what is readable: behind a damaged place too, by coming from the other end.
    bool Read() {
        bool sound = ReadRows("SELECT key, value FROM stored ORDER BY key");
        if (!sound) ReadRows("SELECT key, value FROM stored ORDER BY key DESC");
        return sound;
    }

    bool ReadRows(const char *query) {
        sqlite3_stmt *rows = nullptr;
        int result = sqlite3_prepare_v2(database, query, -1, &rows, nullptr);
        if (result == SQLITE_OK) {
            while ((result = sqlite3_step(rows)) == SQLITE_ROW) {
                std::string key = Text(rows, 0);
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
        return result != SQLITE_CORRUPT && result != SQLITE_NOTADB;
    }

    /// Begins a new file with what could be read of the damaged one, which is kept beside it.
    void SetAside() {
        Close();
        std::error_code error;
        std::string aside = file + ".damaged";
        for (int i = 2; std::filesystem::exists(aside, error); i++)
            aside = fmt::format("{}.damaged{}", file, i);
        std::filesystem::rename(file, aside, error);
        for (const char *part : {"-wal", "-shm"})
            std::filesystem::remove(file + part, error);
        Log::Warning("{} was damaged: {} values could be kept, the old file is now {}", file, values.size(), aside);
        if (!Connect()) return;
        Execute("BEGIN");
        for (auto &[key, value] : values)
            Write(key, value);
        Execute("COMMIT");
    }

    void Write(const std::string &key, const Value &value) {
        if (!write || unwritable) return;
        Bind(write, 1, key);
        if (auto *whole = std::get_if<std::int64_t>(&value))
            sqlite3_bind_int64(write, 2, *whole);
        else if (auto *real = std::get_if<double>(&value))
            sqlite3_bind_double(write, 2, *real);
        else
            Bind(write, 2, std::get<std::string>(value));
        Run(write);
    }

    void Run(sqlite3_stmt *statement) {
        int result = sqlite3_step(statement);
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
        if (result != SQLITE_DONE) Log::Error("{} could not be written: {}", file, sqlite3_errmsg(database));
    }

    static void Bind(sqlite3_stmt *statement, int place, const std::string &text) {
        sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    }

    static std::string Text(sqlite3_stmt *rows, int column) {
        auto *text = reinterpret_cast<const char *>(sqlite3_column_text(rows, column));
        return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(rows, column))) : std::string();
    }

    std::string file;
    bool forOwnerOnly = false, unwritable = false;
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

std::string Secrets::Get(std::string_view key) {
    auto found = Secret().values.find(key);
    auto *text = found == Secret().values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return text ? *text : std::string();
}

void Secrets::Set(std::string_view key, std::string_view value) { Secret().Set(key, std::string(value)); }
bool Secrets::Has(std::string_view key) { return Secret().values.contains(key); }
void Secrets::Remove(std::string_view key) { Secret().Remove(key); }

}
