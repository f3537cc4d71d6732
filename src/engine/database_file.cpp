#include "engine/database_file.h"

#include "engine/log.h"
#include "engine/text.h"

#include <array>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <variant>
#include <vector>

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine::database_file {

namespace {

using Statement = std::unique_ptr<sqlite3_stmt, decltype([](sqlite3_stmt *one) { sqlite3_finalize(one); })>;
using Key = std::vector<std::variant<std::int64_t, std::string>>;

Statement Prepare(sqlite3 *database, const std::string &text) {
    sqlite3_stmt *statement = nullptr;
    sqlite3_prepare_v2(database, text.c_str(), -1, &statement, nullptr);
    return Statement(statement);
}

void Execute(sqlite3 *database, const char *text) { sqlite3_exec(database, text, nullptr, nullptr, nullptr); }

/// Two, since a disk that damages the file may damage a copy, too.
std::array<std::string, 2> Copies(const std::string &file) { return {file + ".copy", file + ".copy2"}; }
std::string Fresh(const std::string &file) { return file + ".new"; }

// Ways to read a file. Alone needs no room beside it, and as it lies not even the right to write there; but that is
// without its log, which copies never have.
constexpr const char *Usual = "", *Alone = "?alone", *AsItLies = "?immutable=1";

/// None when it has no answer to the query.
Connection OpenToRead(
    const std::string &file, const char *query, std::initializer_list<const char *> ways = {AsItLies}) {
    std::error_code error;
    if (!std::filesystem::exists(file, error)) return {};
    const std::string address = "file:" + Replace(Replace(Replace(file, "%", "%25"), "?", "%3f"), "#", "%23");
    int keepsLog = std::filesystem::exists(file + "-wal", error);
    for (const char *how : ways) {
        sqlite3 *opened = nullptr;
        sqlite3_open_v2((address + how).c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI, nullptr);
        Connection database(opened);
        sqlite3_busy_timeout(opened, 1000);
        sqlite3_file_control(opened, "main", SQLITE_FCNTL_PERSIST_WAL, &keepsLog);
        if (how != Usual) Execute(opened, "PRAGMA locking_mode = EXCLUSIVE");
        if (Prepare(opened, query)) return database;
    }
    return {};
}

/// A shortened file opens without a complaint: only a look at all its pages tells.
bool IsSound(sqlite3 *database, const std::string &part = "1") { // or the name of a table
    const char *file = sqlite3_db_filename(database, "main");
    // A wrong bit in its head may say that nobody can write it.
    if (sqlite3_db_readonly(database, "main") == 1 && !sqlite3_uri_boolean(file, "immutable", 0) &&
        access(file, W_OK) == 0)
        return false;
    const Statement answer = Prepare(database, "PRAGMA quick_check(" + part + ")");
    return sqlite3_step(answer.get()) == SQLITE_ROW && Text(answer.get(), 0) == "ok";
}

/// Looks at a file, and fills its gaps from the copies when it is damaged.
class Gatherer {
public:
    Gatherer(const std::string &file, const Signs &signs)
        : signs(signs), names{file, Fresh(file), Copies(file)[0], Copies(file)[1]} {
        sqlite3 *best = sources.emplace_back(OpenToRead(file, signs.query, {Usual, Alone, AsItLies})).get();
        found.sound = best && IsSound(best);
        if (found.sound) EachTable(best, [&] { found.sound = found.sound && LooksWhole(best); });
        if (found.sound) {
            found.rows = std::move(sources[0]);
            return;
        }
        while (!best && sources.size() < names.size())
            best = sources.emplace_back(OpenToRead(names[sources.size()], signs.query)).get();
        if (!best) {
            std::error_code error;
            const auto size = std::filesystem::file_size(file, error);
            found.sound = found.all = error || size == 0; // nothing was ever written
            return;
        }
        sqlite3 *memory = nullptr;
        sqlite3_open(":memory:", &memory);
        found.rows.reset(memory);
        Execute(memory, "BEGIN");
        const Statement made = Prepare(best,
            "SELECT sql FROM sqlite_schema WHERE sql NOT NULL AND name NOT LIKE 'sqlite_%' ORDER BY type = 'index'");
        while (sqlite3_step(made.get()) == SQLITE_ROW)
            Execute(memory, Text(made.get(), 0).c_str());
        EachTable(memory, [&] { Take(0, {}, {}); });
        Execute(memory, "COMMIT");
    }

    Contents found;

private:
    void EachTable(sqlite3 *database, const std::function<void()> &call) {
        // The numbers given so far come first, or those of deleted rows would be given again.
        const Statement tables = Prepare(database, "SELECT name, wr FROM pragma_table_list WHERE schema = 'main' AND "
                                                   "name <> 'sqlite_schema' ORDER BY name <> 'sqlite_sequence'");
        while (sqlite3_step(tables.get()) == SQLITE_ROW) {
            table = Text(tables.get(), 0);
            numbered = sqlite3_column_int(tables.get(), 1) == 0;
            key.clear();
            const Statement columns =
                Prepare(database, "SELECT name FROM pragma_table_info('" + table + "') WHERE pk > 0 ORDER BY pk");
            while (sqlite3_step(columns.get()) == SQLITE_ROW)
                key.push_back(Text(columns.get(), 0));
            keyColumns = static_cast<int>(key.size());
            if (numbered) key = {"rowid"};
            call();
        }
    }

    bool LooksWhole(sqlite3 *source) const {
        const Statement rows = Select(source, true, {}, {});
        int result;
        while ((result = sqlite3_step(rows.get())) == SQLITE_ROW)
            if (!IsWhole(rows.get())) return false;
        return result == SQLITE_DONE;
    }

    /// The rows between two keys, an empty one being none: from the front until they break off, then from the back.
    /// Whatever lies in a gap is asked of the next source.
    void Take(std::size_t source, Key from, Key to) {
        if (source == names.size()) {
            found.all = false;
            return;
        }
        if (source == sources.size()) sources.push_back(OpenToRead(names[source], signs.query));
        const Key first = from, last = to;
        const bool deletes = signs.deletes; // else whatever a copy has belongs there
        bool hadGaps = false;
        for (const bool forwards : {true, false}) {
            const Statement rows = Select(sources[source].get(), forwards, from, to);
            const Statement insert = Insert(rows.get());
            bool gap = !insert;
            int result = SQLITE_ERROR;
            while (insert && (result = sqlite3_step(rows.get())) == SQLITE_ROW) {
                if (!IsWhole(rows.get())) {
                    gap = hadGaps = true;
                    continue;
                }
                Key at = KeyOf(rows.get());
                Key &border = forwards ? from : to;
                if (std::exchange(gap, false)) Take(source + 1, forwards ? from : at, forwards ? at : to);
                for (int i = 0; i < sqlite3_bind_parameter_count(insert.get()); i++)
                    sqlite3_bind_value(insert.get(), i + 1, sqlite3_column_value(rows.get(), i));
                if (sqlite3_step(insert.get()) == SQLITE_DONE) (source == 0 ? found.kept : found.fromCopies)++;
                sqlite3_reset(insert.get());
                border = std::move(at);
            }
            if (result == SQLITE_DONE && gap) break;
            if (result == SQLITE_DONE) {
                // A wrong bit can hide rows without leaving a gap.
                const bool whole = source == 0 && hadGaps && deletes;
                if (!whole && !IsSound(sources[source].get(), table)) Take(source + 1, first, last);
                return;
            }
            hadGaps = true;
        }
        const bool onlyGap = source == 0 && deletes;
        Take(source + 1, onlyGap ? from : first, onlyGap ? to : last);
    }

    /// All columns, then the key.
    Statement Select(sqlite3 *source, bool forwards, const Key &from, const Key &to) const {
        const std::string names = Join(key, ", "), marks = Join(std::vector<std::string>(key.size(), "?"), ", ");
        std::string text = fmt::format("SELECT *, {} FROM {} WHERE true", names, table);
        if (!from.empty()) text += fmt::format(" AND ({}) > ({})", names, marks);
        if (!to.empty()) text += fmt::format(" AND ({}) < ({})", names, marks);
        text += " ORDER BY " + Join(key, forwards ? ", " : " DESC, ") + (forwards ? "" : " DESC");
        Statement rows = Prepare(source, text);
        int place = 0;
        for (const Key *border : {&from, &to})
            for (const auto &part : *border)
                if (const auto *number = std::get_if<std::int64_t>(&part))
                    sqlite3_bind_int64(rows.get(), ++place, *number);
                else
                    sqlite3_bind_text(rows.get(), ++place, std::get<std::string>(part).data(),
                        static_cast<int>(std::get<std::string>(part).size()), SQLITE_TRANSIENT);
        return rows;
    }

    /// Rows that have no other key keep their numbers, by which their copies know them.
    Statement Insert(sqlite3_stmt *rows) const {
        const int columns = sqlite3_column_count(rows) - static_cast<int>(key.size());
        std::vector<std::string> names;
        for (int i = 0; i < columns; i++)
            names.emplace_back(sqlite3_column_name(rows, i));
        if (numbered) names.emplace_back("rowid");
        return Prepare(
            found.rows.get(), fmt::format("INSERT OR IGNORE INTO {} ({}) VALUES ({})", table, Join(names, ", "),
                                  Join(std::vector<std::string>(names.size(), "?"), ", ")));
    }

    /// Zeros on the disk are read as rows of nothing, without an error.
    bool IsWhole(sqlite3_stmt *row) const {
        const int columns = sqlite3_column_count(row) - static_cast<int>(key.size());
        int filled = 0;
        for (int i = 0; i < columns && filled <= keyColumns; i++)
            filled += sqlite3_column_type(row, i) != SQLITE_NULL;
        return filled > keyColumns && (!signs.isAsWritten || signs.isAsWritten(row));
    }

    Key KeyOf(sqlite3_stmt *row) const {
        Key at;
        for (int i = sqlite3_column_count(row) - static_cast<int>(key.size()); i < sqlite3_column_count(row); i++)
            if (sqlite3_column_type(row, i) == SQLITE_INTEGER)
                at.emplace_back(sqlite3_column_int64(row, i));
            else
                at.emplace_back(Text(row, i));
        return at;
    }

    const Signs &signs;
    const std::vector<std::string> names; // the newest first
    std::vector<Connection> sources;      // of the same, as far as they were needed; none: it cannot be read
    // Of the table that is being read
    std::string table;
    std::vector<std::string> key;
    int keyColumns = 0;
    bool numbered = false;
};

/// The new file is on the disk when it returns true, or not at all.
bool Write(const Contents &contents, const std::string &file) {
    std::error_code error;
    std::filesystem::remove(file, error);
    close(open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600)); // for its owner only
    sqlite3 *opened = nullptr;
    bool written = sqlite3_open(file.c_str(), &opened) == SQLITE_OK;
    const Connection database(opened);
    Execute(opened, "PRAGMA journal_mode = OFF"); // what is half written is thrown away
    if (sqlite3_backup *copying =
            written ? sqlite3_backup_init(opened, "main", contents.rows.get(), "main") : nullptr) {
        sqlite3_backup_step(copying, -1);
        written = sqlite3_backup_finish(copying) == SQLITE_OK;
    }
    if (!written) std::filesystem::remove(file, error);
    return written;
}

/// It takes the place of the other, whenever the program is killed or the power fails.
void Rename(const std::string &from, const std::string &to) {
    std::error_code error;
    std::filesystem::rename(from, to, error);
    const int folder = open(std::filesystem::path(to).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    fsync(folder);
    close(folder);
}

/// A program that runs, or was killed, has written to it what the file lacks.
bool HasLog(const std::string &file) { return std::ifstream(file + "-wal").peek() > 0; }

/// The log's next pages have a place on the disk already.
void TakeRoom(const std::string &log, off_t size) {
    const int file = open(log.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return;
    posix_fallocate(file, 0, size);
    close(file);
}

}

void Closes::operator()(sqlite3 *database) const { sqlite3_close(database); }

std::string Text(sqlite3_stmt *row, int column) {
    const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(row, column));
    return {text ? text : "", static_cast<std::size_t>(sqlite3_column_bytes(row, column))};
}

bool IsDamage(int error) { return (error & 0xff) == SQLITE_NOTADB || (error & 0xff) == SQLITE_CORRUPT; }

Contents Secure(const std::string &file, const Signs &signs) {
    Contents found = Gatherer(file, signs).found;
    if (found.sound) return found;
    Log::Warning("{} was damaged or gone: {} lines could be kept, {} come from its copies{}", file, found.kept,
        found.fromCopies, found.all ? "" : ", others are lost");
    found.mended = !found.rows || Write(found, Fresh(file));
    if (!found.mended) return found;
    SetAside(file);
    if (found.rows) Rename(Fresh(file), file);
    return found;
}

bool KeepCopies(const std::string &file, const Signs &signs) {
    const Contents found = Gatherer(file, signs).found;
    if (!found.sound || !found.rows) return found.sound;
    std::error_code error;
    const auto written = std::filesystem::last_write_time(file, error); // tells whether anything has changed since
    for (const std::string &copy : Copies(file)) {
        const bool ofNow = std::filesystem::last_write_time(copy, error) == written && !HasLog(file);
        if (const Connection old = OpenToRead(copy, signs.query); ofNow && old && IsSound(old.get())) continue;
        if (!Write(found, Fresh(file))) return true;
        std::filesystem::last_write_time(Fresh(file), written, error);
        Rename(Fresh(file), copy);
    }
    return true;
}

Connection Open(const std::string &file, int pages) {
    sqlite3 *opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    Connection database(opened);
    const char *name = sqlite3_db_filename(opened, "main");
    if (result != SQLITE_OK || !name || !*name) return database; // in memory
    chmod(name, 0600);
    int keepsLog = 1;
    sqlite3_file_control(opened, "main", SQLITE_FCNTL_PERSIST_WAL, &keepsLog);
    sqlite3_busy_timeout(opened, 1000);
    // Written at once; the disk is waited for only when the log is folded in.
    Execute(opened, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    sqlite3_wal_autocheckpoint(opened, pages);
    FoldIn(opened);                                       // a killed program has left it
    TakeRoom(file + "-wal", off_t{pages} * 4096 * 3 / 2); // the last change may be a large one
    return database;
}

void FoldIn(sqlite3 *database) {
    const char *name = database ? sqlite3_db_filename(database, "main") : nullptr;
    if (!name || !HasLog(name)) return;
    const std::string log = std::string(name) + "-wal";
    std::error_code error;
    const auto size = std::filesystem::file_size(log, error);
    sqlite3_wal_checkpoint_v2(database, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    TakeRoom(log, static_cast<off_t>(size));
}

void SetAside(const std::string &file) {
    std::error_code error;
    std::string aside = file + ".damaged";
    for (int i = 2; std::filesystem::exists(aside, error); i++)
        aside = fmt::format("{}.damaged{}", file, i);
    for (const char *part : {"", "-wal", "-shm"})
        std::filesystem::rename(file + part, aside + part, error);
}

}
