#pragma once

#include <cstdint>

namespace Kelvane::CommonSdk {

// Which of the backends the app talks to.
enum class RuntimeEnvironment : int32_t { Development, Qa1, Staging, Production };

// What the log levels in the preferences are for.
enum class LoggingEnvironment : int32_t { All, Development, Qa, Staging, Production };

}
