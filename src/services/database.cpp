/*
 * Keeps one SQLite connection and the statements prepared on it, and answers questions as rows of
 * text. Opening has the file mended if need be, tests that it can be written, sets free pages
 * aside and starts copying in the background. An error that means damage only raises a flag; the
 * next Run outside a transaction then closes and opens the file again before it asks. Together
 * makes one transaction of several calls.
 */
#include "services/database.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/core.h>
#include <sqlite3.h>

namespace services {

int Database::Row::Int(std::size_t field) const { return static_cast<int>(Long(field)); }
// Text that is no number gives 0, while a field beyond the row throws.
std::int64_t Database::Row::Long(std::size_t field) const {
    return std::strtoll(fields.at(field).c_str(), nullptr, 10);
}

Database::Database(const std::string &name, const char *query) : name(name), signs{query} { Open(); }
Database::~Database() { Close(); }

void Database::Open() {
    engine::database_file::Contents found = engine::database_file::Secure(name, signs);
    if (!found.mended) throw std::runtime_error(fmt::format("{} is damaged, and there is no room to mend it", name));
    const bool isNew = !std::exchange(found.rows, {});
    file = engine::database_file::Open(name, 1000);
    // Must be cleared before TakeRoomToGrow, whose Number goes through Run: with the flag still
    // up, Run would open the file again without end.
    damaged = false;
    // BEGIN IMMEDIATE takes the write lock at once, so trouble shows here and not at the first
    // change; the ROLLBACK leaves nothing behind.
    if (sqlite3_db_readonly(file.get(), "main") != 0 ||
        sqlite3_exec(file.get(), "BEGIN IMMEDIATE; ROLLBACK", nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(
            fmt::format("{} cannot be written: see whether its folder is yours, and whether the disk has room", name));
    TakeRoomToGrow();
    if (!isNew) KeepCopies();
}

/// So that it goes on while the disk is full. Only pages that were written have a place there.
void Database::TakeRoomToGrow() {
    constexpr int Fewest = 32; // free pages
    if (name == ":memory:" || Number("PRAGMA freelist_count") >= Fewest) return;
    // The blob has 262144 bytes, 64 pages of 4096. With secure_delete the dropped pages are
    // overwritten and stay in the file as free ones.
    sqlite3_exec(file.get(),
        "PRAGMA secure_delete = ON; BEGIN; CREATE TABLE room AS SELECT zeroblob(1 << 18);"
        "DROP TABLE room; COMMIT",
        nullptr, nullptr, nullptr);
    sqlite3_exec(file.get(), "ROLLBACK", nullptr, nullptr, nullptr); // if it is full already
    sqlite3_exec(file.get(), "PRAGMA secure_delete = OFF", nullptr, nullptr, nullptr);
    engine::database_file::FoldIn(file.get());
}

void Database::Close() {
    // The copying task uses this object and may still raise the flag.
    if (copying.valid()) copying.wait();
    // Emptied as well as finalized, since the statements belong to the connection that ends here.
    for (const auto &[text, statement] : std::exchange(prepared, {}))
        sqlite3_finalize(statement);
    engine::database_file::FoldIn(file.get());
    file.reset();
}

void Database::KeepCopies() {
    copying = std::async(std::launch::async, [this] {
        if (!engine::database_file::KeepCopies(name, signs)) damaged = true;
    });
}

std::string Database::Error() {
    if (engine::database_file::IsDamage(sqlite3_errcode(file.get()))) damaged = true;
    return sqlite3_errmsg(file.get());
}

int Database::LastRow() const { return static_cast<int>(sqlite3_last_insert_rowid(file.get())); }

std::vector<Database::Row> Database::Run(const char *text, const std::vector<Value> &values) {
    // Not within a transaction, whose earlier changes would be lost with the connection.
    if (damaged && !together) {
        Close();
        Open();
    }
    // Compares addresses, not characters: a buffer filled with new text would find the old
    // statement.
    auto found = std::ranges::find(prepared, text, &std::pair<const char *, sqlite3_stmt *>::first);
    if (found == prepared.end()) {
        sqlite3_stmt *statement = nullptr;
        if (sqlite3_prepare_v2(file.get(), text, -1, &statement, nullptr) != SQLITE_OK)
            throw std::runtime_error(fmt::format("{} failed: {}", text, Error()));
        found = prepared.emplace(prepared.end(), text, statement);
    }
    sqlite3_stmt *statement = found->second;
    for (std::size_t i = 0; i < values.size(); i++) {
        const int place = static_cast<int>(i) + 1;
        if (const auto *number = std::get_if<std::int64_t>(&values[i])) {
            sqlite3_bind_int64(statement, place, *number);
        } else {
            const std::string &bytes = std::get<std::string>(values[i]);
            sqlite3_bind_text(statement, place, bytes.data(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT);
        }
    }
    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row &row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(statement); i++)
            row.fields.push_back(engine::database_file::Text(statement, i));
    }
    // Fetched before the reset, which has to come before the throw so that the statement can be
    // used again.
    const std::string error = result == SQLITE_DONE ? "" : Error();
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) throw std::runtime_error(fmt::format("{} failed: {}", text, error));
    return rows;
}

void Database::Do(const std::string &statement) {
    if (sqlite3_exec(file.get(), statement.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(fmt::format("{} failed: {}", statement, Error()));
}

void Database::Together(const std::function<void()> &changes) {
    // A nested call joins the outer transaction, so an error that leaves the outermost one undoes
    // all of it.
    if (together) return changes();
    Run("BEGIN IMMEDIATE", {});
    together = true;
    try {
        changes();
        Run("COMMIT", {});
    } catch (...) {
        together = false;
        // Not through Run, which could throw and hide the first error.
        sqlite3_exec(file.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
    together = false;
}

}
