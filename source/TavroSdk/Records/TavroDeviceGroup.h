#pragma once

#include "TavroSdk/Records/Envelopes.h"

namespace Kelvane::TavroSdk {

// Test devices, and the modifications and A/B tests that are forced, allowed or blocked on them.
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
    // The tools find the group by this name.
    OptionalText Name;
    OptionalText Description;
    TextList Tags = std::vector<std::string>();
    // The members of the group. A list is null only if the service has sent null.
    TextList ClientIds = std::vector<std::string>();
    TextList Devices = std::vector<std::string>();
    TextList Ostrels = std::vector<std::string>();
    TextList PlayerIds = std::vector<std::string>();
    // Modifications and tests that apply whatever their cohorts' rules say.
    ModifiersForcedAllowed Forced;
    // Modifications and tests that apply if their cohorts' rules allow it. Those that are also in `Forced` apply
    // anyway.
    ModifiersForcedAllowed Allowed;
    ModifiersBlocked Blocked;
    int64_t CreatedAt = 0;
    OptionalText CreatedBy;
    int64_t UpdatedAt = 0;
    OptionalText UpdatedBy;

    // The number of allowed and blocked entries. Forced entries count too, since they are also in `Allowed`.
    int32_t NumMarked() const { return Allowed.Count() + Blocked.Count(); }

    // The group's own list, not a copy.
    const TextList &GetIdentifierList(IdentifierType type) const;
    bool ContainsIdentifier(IdentifierType type, std::string_view identifier) const;
    // AddIdentifier and RemoveIdentifier return whether they changed anything.
    bool AddIdentifier(IdentifierType type, std::string_view identifier);
    bool RemoveIdentifier(IdentifierType type, std::string_view identifier);
    int32_t GetTotalIdentifierCount() const;

    static void Describe(TypeDescription<TavroDeviceGroup> type);
};

}
