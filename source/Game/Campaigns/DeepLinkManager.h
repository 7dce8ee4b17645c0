#pragma once

#include "Game/Campaigns/IDeepLinkManager.h"

#include "Foundation/Asset.h"

#include <map>

namespace Tarrowby {

// Where a key leads. The data may be none.
class AbstractDeepLinkObject : public DataAsset {
public:
    virtual bool IsValid(const Dictionary &data) const = 0;
    // Calls back when the player returns.
    virtual bool TryApplyDeepLink(const Dictionary &data, Action callback) = 0;

    static void Describe(TypeDescription<AbstractDeepLinkObject> type);
};

// The links of the lists `deepLinks`.
class DeepLinkManager final : public IDeepLinkManager {
public:
    struct DeepLinkMapping {
        static void Describe(TypeDescription<DeepLinkMapping> type);

        std::string deepLinkKey;
        Ref<AbstractDeepLinkObject> deepLinkObject;
    };
    struct Config {
        std::vector<DeepLinkMapping> deepLinkMappingList;
    };

    explicit DeepLinkManager(const Config &config);

    bool IsValid(std::string_view key, const Dictionary &data) const override {
        return TryGetDeepLinkObject(key, data) != nullptr;
    }
    bool TryApplyDeepLink(std::string_view key, const Dictionary &data, Action callback) override;
    // No message of the phone opens the app yet.
    void CheckDeepLink(Action callback) override { callback(); }

    static void Describe(TypeDescription<DeepLinkManager> type);

private:
    // None where it leads nowhere now.
    AbstractDeepLinkObject *TryGetDeepLinkObject(std::string_view key, const Dictionary &data) const;

    std::map<std::string, Ref<AbstractDeepLinkObject>, std::less<>> deepLinkKeyMappingDict;
};

}
