#include "engine/settings.h"

#include "engine/database_file.h"
#include "engine/log.h"
#include "engine/text.h"

#include <filesystem>
#include <future>
#include <optional>
#include <thread>

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

namespace {

using database_file::Text;
using Value = std::variant<std::int64_t, double, std::string>;

/// Tells a row whose name or value has changed since it was written.
std::int64_t MarkOf(std::string_view key, const Value &value) {
    std::uint64_t mark = 14695981039346656037u;
    const auto add = [&](const void *bytes, std::size_t size) {
        for (std::size_t i = 0; i < size; i++)
            mark = (mark ^ static_cast<const unsigned char *>(bytes)[i]) * 1099511628211u;
    };
    add(key.data(), key.size());
    const std::size_t kind = value.index();
    add(&kind, 1);
    if (auto *text = std::get_if<std::string>(&value))
        add(text->data(), text->size());
    else if (auto *whole = std::get_if<std::int64_t>(&value))
        add(whole, sizeof *whole);
    else
        add(&std::get<double>(value), sizeof(double));
    return static_cast<std::int64_t>(mark);
}

std::optional<Value> ValueIn(sqlite3_stmt *row) {
    switch (sqlite3_column_type(row, 1)) {
    case SQLITE_INTEGER:
        return sqlite3_column_int64(row, 1);
    case SQLITE_FLOAT:
        return sqlite3_column_double(row, 1);
    case SQLITE_TEXT:
        return Text(row, 1);
    default:
        return {}; // nothing that was ever written
    }
}

bool IsAsWritten(sqlite3_stmt *row) {
    const std::optional<Value> value = ValueIn(row);
    const bool marked = sqlite3_column_type(row, 2) == SQLITE_INTEGER; // not by an older game
    return value && (!marked || sqlite3_column_int64(row, 2) == MarkOf(Text(row, 0), *value));
}

constexpr database_file::Signs Signs{"SELECT key, value FROM stored", false, IsAsWritten};

/// Values in a small database. All are kept in memory, so reading costs nothing; each change is written at once, in a
/// way that a killed process cannot damage.
class Store {
public:
    std::map<std::string, Value, std::less<>> values;

    ~Store() { Close(); }

    void Open(const std::string &path) {
        Close();
        values.clear();
        changed.clear();
        unwritable = failed = false;
        nextTry = {};
        folded = std::chrono::steady_clock::now();
        file = path;
        {
            const database_file::Contents found = database_file::Secure(file, Signs);
            Read(found.rows.get());
            trouble = found.sound ? Settings::Trouble::None
                      : found.all ? Settings::Trouble::Restored
                                  : Settings::Trouble::PartlyLost;
        }
        if (!values.empty()) database_file::KeepCopies(file, Signs); // those of a killed game are old
        Connect();
        if (unwritable) Fail("it is locked, or the disk is full");
    }

    /// All that can be is written, and a copy is left.
    void Close() {
        if (file.empty()) return;
        Settle();
        int replaced = 0; // by somebody else, meanwhile
        sqlite3_file_control(database.get(), "main", SQLITE_FCNTL_HAS_MOVED, &replaced);
        Disconnect();
        if (!unwritable && !replaced && !database_file::KeepCopies(file, Signs)) {
            BeginAnew(); // damaged while the game ran, which knows it all
            Disconnect();
            database_file::KeepCopies(file, Signs);
        }
        file.clear();
    }

    void Set(std::string_view key, Value value) {
        auto old = values.find(key);
        if (old != values.end() && (onlyMissing || old->second == value)) return;
        if (old != values.end())
            old->second = std::move(value);
        else
            old = values.emplace(key, std::move(value)).first;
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
        for (const auto &[key, value] : std::exchange(values, {}))
            changed.insert(key);
        if (groups == 0) Save();
    }

    /// What is set until the end is there whole or not at all, whenever the program is killed.
    void BeginGroup() { groups++; }
    void EndGroup() {
        if (--groups > 0) return;
        Save();
        if (logged) FoldIn();
    }

    bool onlyMissing = false;
    Settings::Trouble trouble = Settings::Trouble::None;

private:
    int Execute(const char *statement) { return sqlite3_exec(database.get(), statement, nullptr, nullptr, nullptr); }

    void Connect() {
        database = database_file::Open(file, 200);
        Execute("CREATE TABLE IF NOT EXISTS stored (key TEXT PRIMARY KEY, value, mark INTEGER) WITHOUT ROWID");
        Execute("ALTER TABLE stored ADD COLUMN mark INTEGER"); // to what an older game wrote
        unwritable = sqlite3_db_readonly(database.get(), "main") != 0 || !Prepare();
        sqlite3_busy_timeout(database.get(), 0); // from now on there is another frame
    }

    void Disconnect() {
        if (folding.valid()) folding.wait();
        sqlite3_finalize(std::exchange(write, nullptr));
        sqlite3_finalize(std::exchange(erase, nullptr));
        database_file::FoldIn(database.get());
        database.reset();
    }

    bool Prepare() {
        return sqlite3_prepare_v2(database.get(), "REPLACE INTO stored (key, value, mark) VALUES (?, ?, ?)", -1, &write,
                   nullptr) == SQLITE_OK &&
               sqlite3_prepare_v2(database.get(), "DELETE FROM stored WHERE key = ?", -1, &erase, nullptr) == SQLITE_OK;
    }

    void Read(sqlite3 *from) {
        sqlite3_stmt *rows = nullptr;
        sqlite3_prepare_v2(from, "SELECT key, value FROM stored", -1, &rows, nullptr);
        while (sqlite3_step(rows) == SQLITE_ROW)
            values[Text(rows, 0)] = *ValueIn(rows);
        sqlite3_finalize(rows);
    }

    /// A new file from memory; the old one stays beside it.
    void BeginAnew() {
        Disconnect();
        database_file::SetAside(file);
        for (const auto &[key, value] : values)
            changed.insert(key);
        Connect();
        nextTry = {};
        Save();
    }

    void Keep(const std::string &key) {
        changed.insert(key);
        if (groups == 0) Save();
    }

    /// Writes all that has changed, or nothing and tries again: somebody may make room meanwhile.
    void Save() {
        if (changed.empty() || file.empty()) return;
        const auto now = std::chrono::steady_clock::now();
        if (now < nextTry) return;
        nextTry = now + std::chrono::seconds(1);
        if (unwritable) {
            Disconnect();
            Connect();
            if (unwritable) return;
        }
        int result = Execute("BEGIN IMMEDIATE");
        for (auto key = changed.begin(); result == SQLITE_OK && key != changed.end(); ++key)
            result = Write(*key);
        if (result == SQLITE_OK) result = Execute("COMMIT");
        if (result == SQLITE_OK) {
            if (std::exchange(failed, false)) Log::Info("{} can be written again", file);
            changed.clear();
            nextTry = {};
            logged = true;
            return;
        }
        const std::string reason = sqlite3_errmsg(database.get());
        if (sqlite3_get_autocommit(database.get()) == 0) Execute("ROLLBACK");
        if (database_file::IsDamage(result) && !failed) {
            Log::Warning("{} was damaged while the game ran", file);
            failed = true;
            BeginAnew();
        } else if (result == SQLITE_BUSY) {
            nextTry = {};
        } else {
            Fail(reason);
        }
    }

    void Fail(const std::string &reason) {
        if (std::exchange(failed, true)) return;
        trouble = Settings::Trouble::CannotBeSaved;
        Log::Warning("{} cannot be written: {}. Changes are kept in memory until it can", file, reason);
    }

    /// The log is safe from a killed process, but not from an empty battery. Folding it in waits for the disk, so this
    /// happens beside the game.
    void FoldIn() {
        const auto now = std::chrono::steady_clock::now();
        if (now - folded < std::chrono::seconds(30)) return;
        if (folding.valid() && folding.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        folded = now;
        logged = false;
        folding = std::async(std::launch::async, [file = file] {
            sqlite3 *opened = nullptr;
            const int result = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
            const database_file::Connection own(opened);
            if (result != SQLITE_OK) return;
            sqlite3_exec(opened, "PRAGMA schema_version", nullptr, nullptr, nullptr); // before it reads it knows no log
            sqlite3_wal_checkpoint_v2(opened, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
            // Whoever writes first after it begins a new log and waits for the disk once more.
            sqlite3_exec(opened, "PRAGMA user_version = 1", nullptr, nullptr, nullptr);
        });
    }

    /// Nothing is left to be written that can be.
    void Settle() {
        if (folding.valid()) folding.wait();
        nextTry = {};
        Save();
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
            sqlite3_bind_int64(statement, 3, MarkOf(key, value->second));
        }
        const int result = sqlite3_step(statement);
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
        return result == SQLITE_DONE ? SQLITE_OK : result;
    }

    static void Bind(sqlite3_stmt *statement, int place, const std::string &text) {
        sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    }

    std::string file;
    bool unwritable = false;
    int groups = 0;
    std::set<std::string> changed; // keys whose last change is not in the file
    bool failed = false;           // the last time it was tried
    bool logged = false;           // something is in the log only
    std::chrono::steady_clock::time_point nextTry, folded;
    std::future<void> folding;
    database_file::Connection database;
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

/// Two programs would write over each other's values. The system unlocks the file however its program ends.
static int lockFile = -1;

bool Settings::Open(const std::string &folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (lockFile >= 0) close(lockFile);
    lockFile = open((folder + "/lock").c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0644);
    constexpr int Tries = 20; // a tenth of a second each: one that is about to close is no reason to give up
    for (int i = 0; lockFile >= 0 && flock(lockFile, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; i++) {
        if (i == Tries) close(std::exchange(lockFile, -1));
        if (i == Tries) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    Ordinary().Open(folder + "/settings.db");
    Secret().Open(folder + "/secrets.db");
    return true;
}

void Settings::Close() {
    Ordinary().Close();
    Secret().Close();
    if (lockFile >= 0) close(std::exchange(lockFile, -1));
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

Settings::Trouble Settings::TakeTrouble() { return std::exchange(Ordinary().trouble, Trouble::None); }
bool Secrets::TakeLoss() {
    return std::exchange(Secret().trouble, Settings::Trouble::None) == Settings::Trouble::PartlyLost;
}

Settings::Together::Together() {
    Ordinary().BeginGroup();
    Secret().BeginGroup();
}

Settings::Together::~Together() {
    Secret().EndGroup(); // first: what is lost with it, nobody can play for again
    Ordinary().EndGroup();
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
