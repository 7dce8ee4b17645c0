#pragma once

#include <string>

namespace Norvex {

// Returns the full context of the ILogContextHandler. Empty if there is none, and on other threads than the main one.
std::string CurrentLogContext();

}
