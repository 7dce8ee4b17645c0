#pragma once

#include "Game/DeepLinks/DeepLinkObjects.h"
#include "Game/DeepLinks/IDeepLinkManager.h"

#include <map>

namespace Tarrowby {

// Opens places in the game by links. Each feature has its links in its folder, in `lists/deepLinks`.
class DeepLinkManager final : public IDeepLinkManager, public Target {
public:
    struct DeepLinkType {
        static constexpr std::string_view BINGO = "bingo";
        static constexpr std::string_view DAILY_SPECIALS = "dailySpecials";
        static constexpr std::string_view ON_A_ROLL = "onARoll";
        static constexpr std::string_view BISCANE_WALK = "biscaneWalk";
        static constexpr std::string_view COLOR_SCRAMBLE = "colorScramble";
    };
    // The numbers that notifications give under "type".
    struct DeepLinkTypeId {
        static constexpr int32_t BINGO = 1;
        static constexpr int32_t DAILY_SPECIALS = 2;
        static constexpr int32_t ON_A_ROLL = 3;
        static constexpr int32_t BISCANE_WALK = 4;
        static constexpr int32_t COLOR_SCRAMBLE = 5;
    };

    struct DeepLinkMapping {
        static void Describe(TypeDescription<DeepLinkMapping> type);

        std::string deepLinkKey;
        // The number by which notifications name this link; 0 if none does.
        int32_t deepLinkTypeId = 0;
        Ref<AbstractDeepLinkObject> deepLinkObject;
    };
    struct Config {
        std::vector<DeepLinkMapping> deepLinkMappingList;
    };

    explicit DeepLinkManager(const Config &config);

    // Null if the key leads nowhere now.
    AbstractDeepLinkObject *TryGetDeepLinkObject(std::string_view key, const Dictionary &data) const;
    bool IsValid(std::string_view key, const Dictionary &data) const override {
        return TryGetDeepLinkObject(key, data) != nullptr;
    }
    bool TryApplyDeepLink(std::string_view key, const Dictionary &data, Action callback) override;
    bool TryApplyDeepLink(int32_t typeId, const Dictionary &data, Action callback) override;
    void CheckDeepLink(Action callback) override;

    static void Describe(TypeDescription<DeepLinkManager> type);

private:
    void ForgetOpenedLink() { openedTypeId.reset(); }

    std::map<std::string, Ref<AbstractDeepLinkObject>, std::less<>> deepLinkKeyMappingDict;
    std::map<int32_t, std::string> deepLinkTypeMappingDict;
    bool launchedFromNotificationChecked = false;
    // The deepLinkTypeId in the notification that opened the app. Empty once its link was followed or a level entered.
    std::optional<int32_t> openedTypeId;
};

}
