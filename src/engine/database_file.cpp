#include "engine/database_file.h"

#include "engine/text.h"

#include <filesystem>

#include <fmt/core.h>
#include <sqlite3.h>
#include <sys/stat.h>

namespace engine::database_file {

bool IsDamage(int error) { return (error & 0xff) == SQLITE_NOTADB || (error & 0xff) == SQLITE_CORRUPT; }

/// A shortened file opens without a complaint: only a look at all its pages, and at its table, tells.
bool IsSound(sqlite3 *database, const char *query) {
    bool sound = false;
    sqlite3_stmt *answer = nullptr;
    int result = sqlite3_prepare_v2(database, "PRAGMA quick_check(1)", -1, &answer, nullptr);
    if (result == SQLITE_OK && (result = sqlite3_step(answer)) == SQLITE_ROW)
        sound = std::string_view(reinterpret_cast<const char *>(sqlite3_column_text(answer, 0))) == "ok";
    sqlite3_finalize(answer);
    const int reason = result & 0xff;
    if (!sound) // being in use or out of reach is no damage
        return reason == SQLITE_BUSY || reason == SQLITE_LOCKED || reason == SQLITE_CANTOPEN || reason == SQLITE_PERM ||
               reason == SQLITE_READONLY || reason == SQLITE_IOERR || reason == SQLITE_FULL;
    result = sqlite3_prepare_v2(database, query, -1, &answer, nullptr);
    sqlite3_finalize(answer);
    return result != SQLITE_ERROR && !IsDamage(result);
}

std::string CopyOf(const std::string &file) { return file + ".copy"; }

void KeepCopy(sqlite3 *database, const std::string &file, bool forOwnerOnly) {
    const std::string fresh = CopyOf(file) + ".new";
    std::error_code error;
    std::filesystem::remove(fresh, error);
    const mode_t before = umask(forOwnerOnly ? 077 : 022);
    const int made =
        sqlite3_exec(database, ("VACUUM INTO '" + Replace(fresh, "'", "''") + "'").c_str(), nullptr, nullptr, nullptr);
    umask(before);
    if (made == SQLITE_OK)
        std::filesystem::rename(fresh, CopyOf(file), error);
    else
        std::filesystem::remove(fresh, error); // the disk is full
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
