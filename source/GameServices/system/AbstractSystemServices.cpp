#include "GameServices/system/AbstractSystemServices.h"

#include "Foundation/Lenient.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/system/TimeZoneUtils.h"

namespace gs::system {

// Seeds its random generator from a copy of the shared one. So runs with a fixed seed repeat, and the shared one
// doesn't advance.
AbstractSystemServices::AbstractSystemServices(const environment::Environment &env, SystemAdapter &adapter)
    : env(env), adapter(adapter), appVersion(Lenient<std::string>(env.StartupInfo(), "appVersion")),
      random(int32_t(RandomGenerator(SharedRandom()).NextWord())) {}

int32_t AbstractSystemServices::RandomInt(int32_t start, int32_t end) {
    const std::lock_guard lock(randomMutex);
    return random.NextInt(start, end);
}

std::string AbstractSystemServices::RandomString(int32_t length) {
    constexpr std::string_view alphabet = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text;
    for (int32_t i = 0; i < length; ++i)
        text += alphabet[RandomInt(0, alphabet.size())];
    return text;
}

OptionalText AbstractSystemServices::CurrentTimeZone() {
    try {
        return TimeZoneUtils::GetTimeZone();
    } catch (...) {
        LoggerFactory::GetLogger<SystemServices>().Debug("Unable to obtain current timezone: {0}",
                                                         std::current_exception());
        return std::nullopt;
    }
}

}
