#pragma once

#include <cstdint>
#include <string>

namespace Tarrowby {

// The screen that tells a player who arrives what is going on.
class IWelcomeService {
public:
    virtual ~IWelcomeService() = default;
    virtual bool HasActiveEvents() const = 0;
};

class IWelcomeConfig {
public:
    virtual ~IWelcomeConfig() = default;
    virtual int32_t MinimumLevel() const = 0;
};

// The component of an event that says how its tile looks.
class IWelcomeScreenEventConfig {
public:
    virtual ~IWelcomeScreenEventConfig() = default;
    virtual std::string EventBackgroundImageKey() const = 0;
};

// One of the large tiles.
class IWelcomeFeaturedItemLayout {
public:
    virtual ~IWelcomeFeaturedItemLayout() = default;
};

class IWelcomeFeaturedEventItemLayout : public IWelcomeFeaturedItemLayout {
public:
    // The short name of a class.
    virtual std::string EventModelType() const = 0;
};

}
