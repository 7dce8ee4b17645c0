#pragma once

#include "TavroSdk/Records/Envelopes.h"

namespace Kelvane::TavroSdk {

// What the administration service keeps by an id: actions, modifications, A/B tests, cohorts, subcohorts and triggers.
struct TavroResource {
    // Empty until the service knows the resource.
    OptionalText Id;
    OptionalText GameId;
    OptionalText Name;
    OptionalText Description;
    // Times are in milliseconds since the Unix epoch.
    int64_t UpdatedAt = 0;
    OptionalText UpdatedBy;
    int64_t CreatedAt = 0;
    // For the caller's own use. It is never sent.
    Value Tag;

    virtual ~TavroResource() = default;

    // "NAME:ID", for people.
    virtual std::string ToString() const;
    // Copies this resource, as a new one or for the given id. The clone shares the lists and maps.
    virtual std::shared_ptr<TavroResource> CloneNew(std::string_view newName,
                                                    const OptionalText &id = std::nullopt) const;

    static void Describe(TypeDescription<TavroResource> type);

protected:
    virtual std::shared_ptr<TavroResource> Copy() const = 0;
};

template <typename Kind>
struct TavroResourceOf : TavroResource {
protected:
    std::shared_ptr<TavroResource> Copy() const override {
        return std::make_shared<Kind>(static_cast<const Kind &>(*this));
    }
};

// The base of modifications and A/B tests, which bring live content (actions) to players.
struct ITavroResourceContainer {
    // How the cohorts combine.
    struct CohortPolicyOptions {
        static constexpr std::string_view AND = "AND";
        static constexpr std::string_view OR = "OR";
    };

    int64_t Priority = 0;
    // Such as "Released".
    OptionalText State;
    TextList Tags;
    // The ids of the cohorts to which this modification or test applies.
    TextList Cohorts;
    OptionalText CohortPolicy;

    virtual ~ITavroResourceContainer() = default;

    // The ids of the actions that each group of players gets.
    virtual OrderedMap<TextList> GetActionGroups() const = 0;
};

}
