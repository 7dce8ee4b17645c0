#pragma once

#include "TavroSdk/Records/Constants.h"
#include "TavroSdk/Records/TavroResource.h"

// What a game's live operations consist of. Actions hold the content, modifications switch them on for cohorts, and A/B
// tests for groups of players. They refer to each other, so they are declared together.
namespace Kelvane::TavroSdk {

struct TavroAction;
struct TavroModification;
struct TavroABTest;

struct ActionMetadata {
    // Whether the action is for the campaign system.
    bool IsCrm = false;

    static void Describe(TypeDescription<ActionMetadata> type);
};

namespace TemplateInputs {

struct ConfigChange {
    List Deltas = nullptr;

    static void Describe(TypeDescription<ConfigChange> type);
};

}

// A template of the service, and the values that fill it, which together give an action's content.
struct Template {
    // One of Constants::TemplateId, or one that the tools' configuration names.
    OptionalText TemplateId;
    Dictionary TemplateInputs = nullptr;
    OptionalText VersionId;

    static Template Create(std::string_view templateId, const Dictionary &templateInputs,
                           std::string_view versionId = "0");
    static void Describe(TypeDescription<Template> type);
};

struct TavroAction : TavroResourceOf<TavroAction> {
    // One of Constants::ActionType.
    OptionalText Type;
    TextList Tags;
    Shared<ActionMetadata> Metadata;
    Shared<TavroSdk::Template> Template;
    // Null unless the service's answer includes them.
    Shared<std::vector<Shared<TavroABTest>>> LinkedAbTests;
    Shared<std::vector<Shared<TavroModification>>> LinkedModifications;
    // The action is only for these players.
    OptionalText LinkedSubcohortId;

    static std::shared_ptr<TavroAction> Create(std::string_view gameId, std::string_view name, std::string_view type,
                                               Shared<TavroSdk::Template> content, Shared<ActionMetadata> metadata,
                                               const OptionalText &description = std::nullopt,
                                               const OptionalText &subcohortId = std::nullopt, TextList tags = nullptr);

    // The clone has no linked tests and modifications.
    std::shared_ptr<TavroResource> CloneNew(std::string_view newName,
                                            const OptionalText &id = std::nullopt) const override;

    static void Describe(TypeDescription<TavroAction> type);
};

// A selection of players. The service calls it a subpopulation.
struct TavroSubcohort : TavroResourceOf<TavroSubcohort> {
    TextList Tags;
    // The expressions that select its players.
    TextList Expressions;
    Dictionary Metadata = nullptr;
    Shared<std::vector<Shared<TavroAction>>> LinkedActions;

    static void Describe(TypeDescription<TavroSubcohort> type);
};

// A trigger as listed in TavroModification::LinkedTriggers. The full resource is a TavroTrigger.
struct Trigger {
    OptionalText Id, CrmId, GameId, Name, Description;
    TextList Tags;
    Value Platforms;
    int32_t UpdatedAt = 0;
    OptionalText UpdatedBy;
    int32_t CreatedAt = 0;
    OptionalText CreatedBy;

    static void Describe(TypeDescription<Trigger> type);
};

// A named list of Items, which the client never looks into.
struct Bundle {
    OptionalText Id, GameId, Name, Description;
    TextList Tags;
    float Version = 0;
    List Items = nullptr;
    int32_t UpdatedAt = 0;
    OptionalText UpdatedBy;
    int32_t CreatedAt = 0;
    OptionalText CreatedBy;

    static void Describe(TypeDescription<Bundle> type);
};

// A file in the service's store.
struct TavroAsset {
    OptionalText Id;
    int64_t CreatedAt = 0;
    OptionalText CreatedBy;
    int64_t UpdatedAt = 0;
    OptionalText UpdatedBy;
    OptionalText GameId;
    // One of Constants::AssetType.
    OptionalText Type;
    OptionalText Path;
    OptionalText Url;
    int32_t Size = 0;
    OptionalText Md5;

    static void Describe(TypeDescription<TavroAsset> type);
};

struct TavroModification : TavroResourceOf<TavroModification>, ITavroResourceContainer {
    // Null unless the service's answer includes them.
    Shared<std::vector<Shared<TavroAction>>> LinkedActions;
    Shared<std::vector<Trigger>> LinkedTriggers;
    Shared<std::vector<Bundle>> LinkedBundles;
    Shared<std::vector<Response<TavroAsset>>> LinkedAssets;
    // The ids of the actions.
    TextList Actions;

    // Makes a modification that the service doesn't know yet.
    static std::shared_ptr<TavroModification> Create(std::string_view gameId, std::string_view name,
                                                     std::string_view state,
                                                     const OptionalText &description = std::nullopt,
                                                     TextList tags = nullptr,
                                                     std::string_view cohortPolicy = CohortPolicyOptions::AND);

    // Returns one group, "mod".
    OrderedMap<TextList> GetActionGroups() const override;

    static void Describe(TypeDescription<TavroModification> type);
};

struct TavroABTest : TavroResourceOf<TavroABTest>, ITavroResourceContainer {
    // A variant of the test.
    struct ABTestGroup {
        struct ModulusResult {
            // Includes both ends.
            struct Range {
                int32_t Start = 0;
                int32_t End = 0;

                static Range Create(int32_t start, int32_t end);
                std::string ToString() const;
                static void Describe(TypeDescription<Range> type);
            };

            // The buckets whose players are in the group.
            Shared<std::vector<Range>> Ranges;

            static ModulusResult Create(Shared<std::vector<Range>> ranges);
            std::string ToString() const;
            static void Describe(TypeDescription<ModulusResult> type);
        };

        OptionalText Description;
        Shared<ModulusResult> ModulusResults;
        // The ids of the actions that its players get.
        TextList Actions;

        static ABTestGroup Create(const OptionalText &description, Shared<ModulusResult> modulusResults,
                                  TextList actions = nullptr);
        static void Describe(TypeDescription<ABTestGroup> type);
    };

    OptionalText Hypothesis;
    OptionalText SuccessCriteria;
    OptionalText KeyMetric;
    // The client doesn't use these two, but keeps and sends them.
    Dictionary IncludeAbTests = nullptr;
    Value ExcludeAbTests;
    OptionalText TestIdentifier;
    OptionalText ModulusIdentifier;
    // The number of buckets that players are dealt into.
    int32_t Modulus = 0;
    OptionalText ModulusSalt;
    // The keys are the names of the groups.
    Shared<OrderedMap<ABTestGroup>> Groups;

    // Makes a test that the service doesn't know yet, with 100 buckets.
    static std::shared_ptr<TavroABTest> Create(std::string_view gameId, std::string_view name, std::string_view state,
                                               const OptionalText &description = std::nullopt, TextList tags = nullptr,
                                               std::string_view cohortPolicy = CohortPolicyOptions::AND);

    // Throws an ArgumentError if the test has no groups.
    OrderedMap<TextList> GetActionGroups() const override;

    static void Describe(TypeDescription<TavroABTest> type);
};

}
