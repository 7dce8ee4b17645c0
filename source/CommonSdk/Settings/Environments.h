#pragma once

#include <cstdint>

namespace Kelvane::CommonSdk {

// The backend that the app talks to.
enum class RuntimeEnvironment : int32_t { Development, Qa1, Staging, Production };

// The environments for which the preferences can set log levels.
enum class LoggingEnvironment : int32_t { All, Development, Qa, Staging, Production };

}
