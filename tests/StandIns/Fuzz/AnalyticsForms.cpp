// Whatever a client posts, the collector reads it or refuses it, and each record that it accepts has a session and
// data.

#include "StandIns/Backend/Analytics/AnalyticsForms.h"

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    try {
        for (const StandIns::AnalyticsRecord &record : StandIns::AnalyticsForms::Records(ByteView(data, size).Text())) {
            if (record.session.empty() || !record.data)
                abort();
        }
    } catch (const Error &) {
    }
    return 0;
}
