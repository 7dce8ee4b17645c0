/*
 * Forwards user ids, custom keys and events to the native crash reporter, and drops them if there
 * is no plug-in or a required text is empty. SendInternalHostsideMetadata gathers facts about the
 * device, turns them into one JSON text and stores it as a single custom key.
 */
#include "Engine/Native/CrashReporter.h"

#include "Engine/Native/FindPlugin.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Window/Screen.h"

#include <sys/utsname.h>
#include <thread>
#include <unistd.h>

namespace Norvex {

void FirebaseCrashlytics::SetUserId(std::string_view userId) {
    if (const auto plugin = FindPlugin<ICrashReporterPlugin>(); plugin && !userId.empty())
        plugin->setUserId(userId);
}

void FirebaseCrashlytics::SetCustomKey(std::string_view key, std::string_view value) {
    if (const auto plugin = FindPlugin<ICrashReporterPlugin>(); plugin && !key.empty() && !value.empty())
        plugin->setCustomKey(key, value);
}

void FirebaseCrashlytics::LogEvent(std::string_view name, const Dictionary &parameters) {
    // The parameters are turned into JSON only after both checks have passed.
    if (const auto plugin = FindPlugin<ICrashReporterPlugin>(); plugin && !name.empty())
        plugin->logEvent(name, Json::Stringify(parameters));
}

void FirebaseCrashlytics::Crash() {
    if (const auto plugin = FindPlugin<ICrashReporterPlugin>())
        plugin->crash();
}

void FirebaseCrashlytics::SendInternalHostsideMetadata() {
    SetCustomKey("com.crashlytics.metadata.hostside", Metadata::Gather().ToJson());
}

Metadata Metadata::Gather() {
    // Zeroed first, so that the machine name is an empty text if uname fails.
    utsname system{};
    uname(&system);
    Metadata device;
    // The app's version, since the engine layer has none of its own.
    device.uv = AppVersion::Current();
#ifdef DEVELOPMENT_BUILD
    device.idb = true;
#endif
    device.pt = system.machine;
    // This is 0 if the count of processors can't be determined.
    device.pc = int32_t(std::thread::hardware_concurrency());
    // Multiplies before it shifts: 1,048,576 pages of 4,096 bytes are 4,294,967,296 bytes, and
    // shifting by 20 bits gives 4,096 MB.
    device.sms = int32_t(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20);
    device.ss = Format("{0}x{1}", Screen::Width(), Screen::Height());
    device.sdpi = Screen::Dpi();
    return device;
}

std::string Metadata::ToJson() const {
    // Fields that Gather doesn't set, such as gms, are written too, with their defaults of zero or
    // empty text.
    return Json::Stringify(Dictionary{
        {"uv", uv},     {"idb", idb},     {"pt", pt},     {"pc", pc},   {"pf", pf},       {"sms", sms}, {"gms", gms},
        {"gdid", gdid}, {"gdvid", gdvid}, {"gdn", gdn},   {"gdv", gdv}, {"gdver", gdver}, {"gdt", gdt}, {"gsl", gsl},
        {"grtc", grtc}, {"gcts", gcts},   {"gmts", gmts}, {"ss", ss},   {"sdpi", sdpi},   {"srr", srr}});
}

}
