#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

namespace Config {
enum class Platform : int32_t { android, ios, web, desktop };
}
enum class StoreType : int32_t { ios, android, amazon, facebook, windows, flexion };

// The platform and the store that a build is made for.
class PlatformData : public DataAsset {
public:
    std::string appId;
    StoreType store = StoreType::ios;
    Config::Platform platform = Config::Platform::android;

    static void Describe(TypeDescription<PlatformData> type);
};

// The settings with which the client of the game services starts in one environment. The client gets them as a
// dictionary, under the same names.
class EnvironmentData : public DataAsset {
public:
    struct ServerObject {
        std::string server;
        static void Describe(TypeDescription<ServerObject> type);
    };
    struct UrlObject {
        std::string url;
        static void Describe(TypeDescription<UrlObject> type);
    };
    // Names the class that the client uses for an interface.
    struct DependencyObject {
        std::string gsInterface;
        const Type *gsClass = nullptr;
        static void Describe(TypeDescription<DependencyObject> type);
    };
    // How far the device's clock may differ from the server's and still count as right, in milliseconds; never less
    // than a minute.
    struct ToleranceObject {
        int64_t tolerance = 3'600'000;
        static void Describe(TypeDescription<ToleranceObject> type);
    };
    // The backend's domains. When the backend moves from one to the other, the client keeps the data that it has stored
    // on the device.
    struct DomainsObject {
        std::string former;
        std::string current;
        static void Describe(TypeDescription<DomainsObject> type);
    };

    std::vector<Config::Platform> relevantPlatforms;
    int32_t version = 0;
    std::string gameId;
    std::string package;
    std::string cdnURL;
    bool reset = false;
    ServerObject analytics;
    UrlObject crm;
    UrlObject http;
    UrlObject chat;
    UrlObject openGraph;
    std::vector<DependencyObject> di;
    ToleranceObject serverTime;
    DomainsObject storeDomains;

    static void Describe(TypeDescription<EnvironmentData> type);

protected:
    void OnLoaded() override { RaiseTolerance(); }
    void OnSaving() override { RaiseTolerance(); }

private:
    void RaiseTolerance();
};

}
