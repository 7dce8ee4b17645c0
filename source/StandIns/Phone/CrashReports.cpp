/*
 * Writes what the game tells its crash reporter into CrashReports::Current(), where a new user,
 * event or value for the same key replaces the old one. Nothing is written when the game crashes.
 */
#include "StandIns/Phone/CrashReports.h"

#include "Engine/Native/CrashReporter.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"

#include <csignal>

namespace StandIns {

static constinit ProcessWide<CrashReports> theCrashReports;

CrashReports &CrashReports::Current() { return theCrashReports.Get(); }

class CrashReporterPlugin final : public Norvex::ICrashReporterPlugin {
public:
    void setUserId(std::string_view userId) override { CrashReports::Current().userId = userId; }
    void setCustomKey(std::string_view key, std::string_view value) override {
        CrashReports::Current().keys[std::string(key)] = value;
    }
    void logEvent(std::string_view name, std::string_view json) override {
        CrashReports::Current().lastEvent = Format("{0} {1}", name, json);
    }
    // Raises a real signal: unless a handler deals with it, the process ends here.
    void crash() override { std::raise(SIGSEGV); }

    static void Describe(TypeDescription<CrashReporterPlugin> type) { type.Interface<ICrashReporterPlugin>(); }
};
DESCRIBED_TYPE(CrashReporterPlugin, Norvex::ICrashReporterPlugin::ClassName)

}
