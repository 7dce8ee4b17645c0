#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Where the help desk is, and how the game signs in there.
class HelpshiftGameConfig final : public Norvex::AbstractConfigRoot {
public:
    struct Id {
        std::string apiKey;
        std::string appId;

        void FromObject(const Value &value);
    };
    struct Ids {
        std::optional<Id> android, ios;

        void FromObject(const Value &value);
    };

    std::string domainName;
    std::optional<Ids> ids;
    // Further settings, with any keys.
    Dictionary config;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<HelpshiftGameConfig> type);
};

}
