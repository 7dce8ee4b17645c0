#pragma once

#include "TavroSdk/Records/Envelopes.h"

namespace Kelvane::TavroSdk {

// Test devices, and what they get of the live configuration whatever the others get.
struct TavroDeviceGroup {
    enum class IdentifierType : int32_t { Ostrel, PlayerId, ClientId, Device };

    struct ModifiersForcedAllowed {
        // The ids of modifications.
        std::vector<std::string> Modifications;
        // The ids of A/B tests, each with the variant to use.
        OrderedMap<std::string> Abtests;

        int32_t Count() const { return int32_t(Modifications.size() + Abtests.size()); }
        void Clear() { *this = {}; }
        static void Describe(TypeDescription<ModifiersForcedAllowed> type);
    };

    struct ModifiersBlocked {
        std::vector<std::string> Modifications;
        std::vector<std::string> Abtests;

        int32_t Count() const { return int32_t(Modifications.size() + Abtests.size()); }
        void Clear() { *this = {}; }
        static void Describe(TypeDescription<ModifiersBlocked> type);
    };

    OptionalText Id = "";
    OptionalText GameId;
    // By which the tools find it.
    OptionalText Name;
    OptionalText Description;
    TextList Tags = std::vector<std::string>();
    // Who belongs to it. A list is none only when the service says so.
    TextList ClientIds = std::vector<std::string>();
    TextList Devices = std::vector<std::string>();
    TextList Ostrels = std::vector<std::string>();
    TextList PlayerIds = std::vector<std::string>();
    // Without their cohorts' rules.
    ModifiersForcedAllowed Forced;
    // As far as the cohorts' rules let them.
    ModifiersForcedAllowed Allowed;
    ModifiersBlocked Blocked;
    int64_t CreatedAt = 0;
    OptionalText CreatedBy;
    int64_t UpdatedAt = 0;
    OptionalText UpdatedBy;

    // What is allowed and blocked. What is forced is also allowed.
    int32_t NumMarked() const { return Allowed.Count() + Blocked.Count(); }

    // The group's own list, not a copy.
    const TextList &GetIdentifierList(IdentifierType type) const;
    bool ContainsIdentifier(IdentifierType type, std::string_view identifier) const;
    // These two say whether they changed anything.
    bool AddIdentifier(IdentifierType type, std::string_view identifier);
    bool RemoveIdentifier(IdentifierType type, std::string_view identifier);
    int32_t GetTotalIdentifierCount() const;

    static void Describe(TypeDescription<TavroDeviceGroup> type);
};

}
