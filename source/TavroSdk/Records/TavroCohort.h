#pragma once

#include "TavroSdk/Records/TavroResource.h"

namespace Kelvane::TavroSdk {

// Players who have something in common. Modifications and A/B tests name the cohorts that receive them. The tools only
// show the rules, in one line each. Every rule may be null.
struct TavroCohort : TavroResourceOf<TavroCohort> {
    struct IncludeExcludeInfo {
        TextList Include;
        TextList Exclude;

        std::string ToString() const;
        static void Describe(TypeDescription<IncludeExcludeInfo> type);
    };

    // App versions to include and to exclude: each a text, or a dictionary such as {"min": "1.2"}.
    struct AppVersionIncludeExcludeInfo {
        List Include = nullptr;
        List Exclude = nullptr;

        std::string ToString() const;
        static void Describe(TypeDescription<AppVersionIncludeExcludeInfo> type);
    };

    // Ranges to include and to exclude, such as {"from": 3, "to": 50}. Either end may be missing.
    template <typename Number>
    struct IncludeExcludeFromToInfo {
        using Conditions = std::vector<OrderedMap<Number>>;

        Shared<Conditions> Include;
        Shared<Conditions> Exclude;

        std::string ToString() const;
        static void Describe(TypeDescription<IncludeExcludeFromToInfo> type) {
            type.template Field<&IncludeExcludeFromToInfo::Include>("include")
                .template Field<&IncludeExcludeFromToInfo::Exclude>("exclude");
        }
    };
    using Statistics = Shared<IncludeExcludeFromToInfo<int64_t>>;

    struct CohortProperties {
        OptionalText Type;
        OptionalText Expression;
        Shared<IncludeExcludeInfo> StrProperty;
        Shared<IncludeExcludeFromToInfo<float>> NumProperty;

        std::string ToString() const;
        static void Describe(TypeDescription<CohortProperties> type);
    };

    bool SociallyConnected = false;
    bool IsPayer = false;
    Shared<IncludeExcludeInfo> Platforms;
    Shared<AppVersionIncludeExcludeInfo> AppVersions;
    Shared<IncludeExcludeInfo> Countries;
    Shared<IncludeExcludeInfo> Locales;
    Shared<IncludeExcludeInfo> DeviceTypes;
    Shared<IncludeExcludeInfo> MaxLevels;
    Shared<IncludeExcludeInfo> InstallTs;
    TextList Tags;
    TextList Expressions;
    TextList GraphQlProperties;
    Shared<OrderedMap<CohortProperties>> CustomCohortProperties;
    Statistics FirstPurchaseAmount;
    Statistics ValidPurchaseAmount;
    Statistics ValidNetPurchaseAmount;
    Statistics AveragePurchaseSize;
    Statistics AverageDaysPerPurchase;
    Statistics DaysSinceLastSession;
    Statistics TimeSinceFirstPurchaseMs;
    Statistics TimeSinceLastPurchaseMs;
    Statistics SessionCount;

    static void Describe(TypeDescription<TavroCohort> type);
};

}
