/*
 * Ties a flood filter to one configuration key: the value there is applied at construction and
 * again on each change, while the subclass supplies the key and the defaults.
 */
#include "GameServices/filter/CallsInIntervalFilter.h"

#include "Foundation/Lenient.h"
#include "GameServices/configuration/Configuration.h"

namespace gs::filter {

AbstractCallsInIntervalFilter::AbstractCallsInIntervalFilter(const system::TimeService &time,
                                                             configuration::Configuration &config,
                                                             std::string_view configPathName,
                                                             const Limits &defaultConfig)
    : FloodFilter(time, defaultConfig,
                  {"Element filter restored. {0} Elements filtered over a period of {1} milliseconds. Delta: {2}. "
                   "Detail: {3}",
                   " "},
                  Type::Of<AbstractCallsInIntervalFilter>()),
      configPathName(configPathName) {
    // Runs long after the constructor, so it reads the key from the copied member: the text behind
    // the parameter may be gone by then.
    const auto rebuild = [this, &config](const configuration::Configuration::ChangeArgs &) {
        Rebuild(ValueAt(config.Data(), GetConfigPathName()));
    };
    Build(ValueAt(config.Data(), configPathName));
    config.OnChange.Add({this, rebuild});
}

}
