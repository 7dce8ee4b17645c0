#pragma once

#include <string>

namespace Norvex {

// What the ILogContextHandler says of the app now. Empty without one, and on other threads than the main one.
std::string CurrentLogContext();

}
