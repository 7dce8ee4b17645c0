#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// The native side. It is found by the name of its class.
class ICrashReporterPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Crashlytics";

    virtual ~ICrashReporterPlugin() = default;
    virtual void setUserId(std::string_view userId) = 0;
    virtual void setCustomKey(std::string_view key, std::string_view value) = 0;
    virtual void logEvent(std::string_view name, std::string_view json) = 0;
    // Ends the program at once by an access to memory that it doesn't have.
    virtual void crash() = 0;
};

// What goes along with the report of a crash. Empty texts are not passed on.
struct FirebaseCrashlytics {
    static void SetUserId(std::string_view userId);
    static void SetCustomKey(std::string_view key, std::string_view value);
    static void LogEvent(std::string_view name, const Dictionary &parameters);
    static void SendInternalHostsideMetadata();
    // For testers, to see that it is reported.
    static void Crash();
};

// The device in short, under the names that the reporter knows. What this host can't tell stays empty.
struct Metadata {
    static Metadata Gather();
    std::string ToJson() const;

    // The engine's version, and whether this is a development build.
    std::string uv;
    bool idb = false;
    // The processor's type, count and MHz; the system's memory in MB.
    std::string pt;
    int32_t pc = 0, pf = 0, sms = 0;
    // Graphics: memory in MB, the ids of device and vendor, their names, and the interface's version.
    int32_t gms = 0, gdid = 0, gdvid = 0;
    std::string gdn, gdv, gdver;
    // The interface's type, the shader level, render targets, ways to copy textures, and their largest size.
    int32_t gdt = 0, gsl = 0, grtc = 0, gcts = 0, gmts = 0;
    // The screen's size, dots per inch and refresh rate.
    std::string ss;
    float sdpi = 0;
    int32_t srr = 0;
};

}
