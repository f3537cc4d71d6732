#pragma once

#include <string>

struct sqlite3;

/// What every database on the disk needs, for the day when it is damaged: a look at it at the start, and a copy beside
/// it.
namespace engine::database_file {

bool IsDamage(int error); // and not a full disk or a locked file

/// False when its pages or what the query asks for are damaged.
bool IsSound(sqlite3 *database, const char *query);

std::string CopyOf(const std::string &file);
void KeepCopy(sqlite3 *database, const std::string &file, bool forOwnerOnly);

/// The file and what belongs to it lie beside it from now on, under another name. Close it first.
void SetAside(const std::string &file);

}
