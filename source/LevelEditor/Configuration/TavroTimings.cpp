#include "LevelEditor/Configuration/TavroTimings.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Describe.h"

namespace LevelEditor {

static Kelvane::CommonSdk::ObjectEditorProperty Limits(double minimum, double maximum) {
    return {.MinValue = minimum, .MaxValue = maximum};
}

void TavroTimings::Describe(TypeDescription<TavroTimings> type) {
    type.Field<&TavroTimings::defaultRequestTimeoutMs>("defaultRequestTimeoutMs", Limits(10000, 300000))
        .Field<&TavroTimings::waitTimeAfterDeviceGroupUpdate>("waitTimeAfterDeviceGroupUpdate", Limits(10, 30))
        .Field<&TavroTimings::timeBetweenConfigPollRequests>("timeBetweenConfigPollRequests", Limits(2, 10))
        .Field<&TavroTimings::maxConfigPollRequests>("maxConfigPollRequests", Limits(1, 20))
        .Field<&TavroTimings::waitTimeForFingerprintAfterConfigUpdate>("waitTimeForFingerprintAfterConfigUpdate",
                                                                       Limits(1, 3));
}

}
