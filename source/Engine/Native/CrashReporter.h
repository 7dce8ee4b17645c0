#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The native side of the crash reporter, created by FindPlugin.
class ICrashReporterPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Crashlytics";

    virtual ~ICrashReporterPlugin() = default;
    virtual void setUserId(std::string_view userId) = 0;
    virtual void setCustomKey(std::string_view key, std::string_view value) = 0;
    virtual void logEvent(std::string_view name, std::string_view json) = 0;
    // Ends the program at once by an invalid memory access.
    virtual void crash() = 0;
};

// Adds data to the reports of crashes. Empty texts are ignored.
struct FirebaseCrashlytics {
    static void SetUserId(std::string_view userId);
    static void SetCustomKey(std::string_view key, std::string_view value);
    static void LogEvent(std::string_view name, const Dictionary &parameters);
    static void SendInternalHostsideMetadata();
    // For testers, to see that crashes are reported.
    static void Crash();
};

// Data about the device, under the short names that the crash reporter uses. Unknown values stay empty.
struct Metadata {
    static Metadata Gather();
    std::string ToJson() const;

    // The engine's version, and whether this is a development build.
    std::string uv;
    bool idb = false;
    // The processor's type, count and MHz; the system's memory in MB.
    std::string pt;
    int32_t pc = 0, pf = 0, sms = 0;
    // Graphics: memory in MB, the ids of device and vendor, their names, and the version of the graphics API.
    int32_t gms = 0, gdid = 0, gdvid = 0;
    std::string gdn, gdv, gdver;
    // The type of the graphics API, the shader level, the number of render targets, the ways to copy textures, and
    // their largest size.
    int32_t gdt = 0, gsl = 0, grtc = 0, gcts = 0, gmts = 0;
    // The screen's size, dots per inch and refresh rate.
    std::string ss;
    float sdpi = 0;
    int32_t srr = 0;
};

}
