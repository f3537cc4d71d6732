#pragma once

#include <string>

namespace engine {

/// Where a program of that title keeps its data. It may not exist yet.
std::string UserFolder(const std::string &title);

}
