#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace gs {
class Client;
}

// The service that tells the makers of the game which of their adverts has brought a player. Does nothing if the
// program has no native side.
namespace Norvex {

enum class AttributionEnvironment { Sandbox, Production };

struct AttributionConfig {
    // The numbers of the phone's log levels.
    enum LogLevel { Debug = 2, Suppress = 7 };

    std::string appToken;
    AttributionEnvironment environment = AttributionEnvironment::Sandbox;
    bool allowSuppressLogLevel = false;
    bool sendInBackground = false;
    // Whether the first session is held back until endFirstSessionDelay.
    bool firstSessionDelay = false;
    LogLevel logLevel = Debug;
    // The app's id at the social network.
    std::string fbAppId;
};

struct AttributionEvent {
    std::string token;
    // Empty if nothing was earned.
    std::optional<double> revenue;
    std::string currency;
};

// The native side of attribution, created by FindPlugin.
class IAttributionPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Attribution";

    virtual ~IAttributionPlugin() = default;
    virtual void addGlobalCallbackParameter(const std::string &key, const std::string &value) = 0;
    virtual void initSdk(const AttributionConfig &config) = 0;
    virtual void onPause(bool isPaused) = 0;
    // Settings for the first session, which is held back until endFirstSessionDelay.
    virtual void setCoppaComplianceInDelay(bool isEnabled) = 0;
    virtual void setPlayStoreKidsComplianceInDelay(bool isEnabled) = 0;
    virtual void endFirstSessionDelay() = 0;
    virtual void trackEvent(const AttributionEvent &event) = 0;
};

// Tells the native side when the app is paused. Must be on an object that survives scene loads.
class Adjust final : public Component {
public:
    static void TrackEvent(const AttributionEvent &event);
    static void Describe(TypeDescription<Adjust> type);

private:
    void OnApplicationPause(bool isPaused) override;
};

struct AdjustPlatformData {
    static void Describe(TypeDescription<AdjustPlatformData> type);

    std::string AppToken;
    std::string AppID;
};

class AdjustData final : public DataAsset {
public:
    static void Describe(TypeDescription<AdjustData> type);
    // Returns the data for the platform that the program was built for.
    const std::optional<AdjustPlatformData> &GetPlatformData() const;

    std::optional<AdjustPlatformData> iOSData, AndroidData, AmazonData;
};

struct AdjustInitializer {
    // Starts attribution. The first session waits until the player's age is known.
    static void Initialize(const AdjustData &adjustData, const gs::Client &client, const std::string &ostrel);
    static void OnAgeGateComplete(bool underAge);

    static std::string GetPlatformKey() { return "kv_android_id"; }
    static AttributionEnvironment GetEnvironment();
    static std::string GetDeviceId(const gs::Client &client);
};

}
