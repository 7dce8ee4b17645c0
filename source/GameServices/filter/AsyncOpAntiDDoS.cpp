/*
 * Supplies three default sets of limits and the log wording, then takes the limits from the "ddos"
 * setting at construction and on each configuration change.
 */
#include "GameServices/filter/AsyncOpAntiDDoS.h"

#include "Foundation/Lenient.h"
#include "GameServices/configurationv2/ConfigurationV2.h"

namespace gs::filter {

AsyncOpAntiDDoS::AsyncOpAntiDDoS(const system::TimeService &time, configurationv2::ConfigurationV2 &config)
    : FloodFilter(time, {{{10, 1000, 20000}, {20, 2000, 40000}, {30, 3000, 60000}}},
                  {"AsyncOp filter restored. {0} AsyncOps filtered over a period of {1} milliseconds. Delta: {2}. "
                   "Detail: {3}",
                   "\n"},
                  Type::Of<AsyncOpAntiDDoS>()) {
    const auto rebuild = [this, &config](const configurationv2::ConfigurationV2::ChangeArgs &) {
        Rebuild(ValueAt(config.Gs(), "ddos"));
    };
    // Build catches an invalid set, so construction goes on with the defaults; Rebuild in the
    // callback lets the error out.
    Build(ValueAt(config.Gs(), "ddos"));
    config.ConfigChanged.Add({this, rebuild});
}

}
