#include "services/database.h"

#include "engine/database_file.h"
#include "engine/log.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include <fmt/core.h>
#include <sqlite3.h>
#include <sys/stat.h>

namespace services {

int Database::Row::Int(std::size_t field) const { return static_cast<int>(Long(field)); }
std::int64_t Database::Row::Long(std::size_t field) const {
    return std::strtoll(fields.at(field).c_str(), nullptr, 10);
}

Database::Database(const std::string &name) {
    const mode_t before = umask(077);
    const int opened = sqlite3_open(name.c_str(), &file);
    if (opened == SQLITE_OK) {
        sqlite3_busy_timeout(file, 1000);
        // Written at once; the disk is waited for only when the log is folded in.
        sqlite3_exec(file, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL", nullptr, nullptr, nullptr);
    }
    umask(before);
    if (opened == SQLITE_OK) return;
    const std::string reason = sqlite3_errmsg(file);
    sqlite3_close(file);
    throw std::runtime_error(fmt::format("{} cannot be opened: {}", name, reason));
}

Database::~Database() {
    for (const auto &[text, statement] : prepared)
        sqlite3_finalize(statement);
    sqlite3_close(file);
}

int Database::LastRow() const { return static_cast<int>(sqlite3_last_insert_rowid(file)); }

std::vector<Database::Row> Database::Run(const char *text, const std::vector<Value> &values) {
    const auto fail = [&](const char *what) {
        throw std::runtime_error(fmt::format("{} failed: {}", what, sqlite3_errmsg(file)));
    };
    auto found = std::ranges::find(prepared, text, &std::pair<const char *, sqlite3_stmt *>::first);
    if (found == prepared.end()) {
        sqlite3_stmt *statement = nullptr;
        if (sqlite3_prepare_v2(file, text, -1, &statement, nullptr) != SQLITE_OK) fail(text);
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
        for (int i = 0; i < sqlite3_column_count(statement); i++) {
            const auto *bytes = reinterpret_cast<const char *>(sqlite3_column_text(statement, i));
            row.fields.emplace_back(bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(statement, i)));
        }
    }
    const std::string error = result == SQLITE_DONE ? "" : sqlite3_errmsg(file);
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) throw std::runtime_error(fmt::format("{} failed: {}", text, error));
    return rows;
}

void Database::Do(const std::string &statement) {
    if (sqlite3_exec(file, statement.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(fmt::format("{} failed: {}", statement, sqlite3_errmsg(file)));
}

void Database::Together(const std::function<void()> &changes) {
    if (together) return changes();
    Run("BEGIN IMMEDIATE", {});
    together = true;
    try {
        changes();
        Run("COMMIT", {});
    } catch (...) {
        together = false;
        sqlite3_exec(file, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
    together = false;
}

static bool IsSound(const std::string &name, const char *query, bool leavesCopy) {
    if (std::error_code error; !std::filesystem::exists(name, error)) return false;
    sqlite3 *file = nullptr;
    const bool sound = sqlite3_open(name.c_str(), &file) != SQLITE_OK || engine::database_file::IsSound(file, query);
    if (sound && leavesCopy) engine::database_file::KeepCopy(file, name, true);
    sqlite3_close(file);
    return sound;
}

const std::string &Database::Secured(const std::string &name, const char *query) {
    const std::string copy = engine::database_file::CopyOf(name), fresh = name + ".new";
    const bool existed = std::filesystem::exists(name), copied = std::filesystem::exists(copy);
    if ((!existed && !copied) || IsSound(name, query, true)) return name;
    engine::database_file::SetAside(name);
    const bool comesBack = IsSound(copy, query, false);
    if (comesBack) {
        std::filesystem::copy_file(copy, fresh, std::filesystem::copy_options::overwrite_existing);
        std::filesystem::rename(fresh, name); // never half a file
    }
    engine::Log::Warning("{} was damaged or gone. {}", name,
        comesBack ? "All is as it was at the last start" : "There is no copy of it, so it begins anew");
    return name;
}

}
