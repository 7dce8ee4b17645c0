#pragma once

#include "GameServices/filter/FloodFilter.h"

namespace gs::configuration {
class Configuration;
}

namespace gs::filter {

// A flood filter whose limits stand under one key of the configuration.
class AbstractCallsInIntervalFilter : public FloodFilter {
public:
    std::string_view GetConfigPathName() const { return configPathName; }

protected:
    AbstractCallsInIntervalFilter(const system::TimeService &time, configuration::Configuration &config,
                                  std::string_view configPathName, const Limits &defaultConfig);

private:
    const std::string configPathName;
};

// Limits calls of any kind. Each filter below is for one kind only.
class DdosCallInIntervalFilter : public AbstractCallsInIntervalFilter {
public:
    DdosCallInIntervalFilter(const system::TimeService &time, configuration::Configuration &config)
        : AbstractCallsInIntervalFilter(time, config, "ddos",
                                        {{{10, 1000, 10000}, {20, 2000, 40000}, {30, 3000, 60000}}}) {}
};

// Limits the probes of the connection.
class PingCallInIntervalFilter : public AbstractCallsInIntervalFilter {
public:
    PingCallInIntervalFilter(const system::TimeService &time, configuration::Configuration &config)
        : AbstractCallsInIntervalFilter(time, config, "ping",
                                        {{{5, 10000, 10000}, {10, 30000, 30000}, {20, 300000, 50000}}}) {}
};

// Limits the polls of the configuration.
class PollingCallInIntervalFilter : public AbstractCallsInIntervalFilter {
public:
    PollingCallInIntervalFilter(const system::TimeService &time, configuration::Configuration &config)
        : AbstractCallsInIntervalFilter(time, config, "polling",
                                        {{{2, 1000, 20000}, {4, 2000, 40000}, {6, 3000, 60000}}}) {}
};

}
