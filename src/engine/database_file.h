#pragma once

#include <memory>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

/// What every database on the disk needs, for the day when the disk is damaged or full. A sound file leaves
/// copies beside it. Of a damaged file all is kept that can be read; only the gaps come from the copies, or what was
/// deleted since would be back.
namespace engine::database_file {

struct Closes {
    void operator()(sqlite3 *database) const;
};
using Connection = std::unique_ptr<sqlite3, Closes>;

/// How one knows a sound file.
struct Signs {
    const char *query;                                // has an answer, whichever version wrote the file
    bool deletes = true;                              // false: whatever a copy has, and the file has not, was lost
    bool (*isAsWritten)(sqlite3_stmt *row) = nullptr; // else it has changed by itself. All its columns, in order
};

/// What was found.
struct Contents {
    Connection rows; // those of the file, or in memory what is left of them; none: there is no such file yet
    bool sound = true;
    // Of a damaged one
    int kept = 0, fromCopies = 0; // lines
    bool all = true;              // nothing is lost
    bool mended = true;           // false: there is no room for that
};

/// Before the file is opened: if it is damaged, it lies beside a new one from now on. Let go of the contents first.
Contents Secure(const std::string &file, const Signs &signs);

/// From any thread, also while it is in use. False: it is damaged, and wants to be closed and secured.
bool KeepCopies(const std::string &file, const Signs &signs);

/// For its owner only, and with a log of so many pages whose room on the disk is taken beforehand: what fits into the
/// file is still written when the disk is full. The connection may have an error.
Connection Open(const std::string &file, int pages);

/// Into the file with all that stands in its log, which keeps its room: before it is closed, or copying the file alone
/// would lose that.
void FoldIn(sqlite3 *database);

std::string Text(sqlite3_stmt *row, int column);
bool IsDamage(int error); // and not a full disk or a locked file

/// The file and what belongs to it lie beside it from now on, under another name. Close it first.
void SetAside(const std::string &file);

}
