#include "Engine/Native/CrashReporter.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Device/CrashKeys.h"

namespace StandIns {

// Nothing is sent anywhere: the keys follow every exception in the log, with the last event among them.
class CrashReports final : public Norvex::ICrashReporterPlugin {
public:
    void setUserId(std::string_view userId) override { CrashKeys::Set("userId", userId); }
    void setCustomKey(std::string_view key, std::string_view value) override { CrashKeys::Set(key, value); }
    void logEvent(std::string_view name, std::string_view json) override {
        CrashKeys::Set("lastEvent", Format("{0} {1}", name, json));
    }

    static void Describe(TypeDescription<CrashReports> type) { type.Interface<ICrashReporterPlugin>(); }
};
DESCRIBED_TYPE(CrashReports, Norvex::ICrashReporterPlugin::ClassName)

}
