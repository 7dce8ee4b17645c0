/*
 * Builds new actions, modifications and A/B tests, and maps these records to the service's key
 * names. The Create methods of the three resources share NewResource, which fills the common
 * fields, and then set what is particular to their kind. GetActionGroups gives modifications and
 * tests the same shape, a map from group name to action ids, so that callers can treat both alike.
 * The Describe methods name the keys. Fields that only some answers of the service contain are
 * marked with OmitNull, so a null there is left out rather than written.
 */
#include "TavroSdk/Records/TavroModification.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Kelvane::TavroSdk {

using CommonSdk::OmitNull;

// Replaces a null list with a new, empty one. A list that isn't null is passed on as it is, so the
// resource shares it with the caller.
static TextList OrNew(TextList list) { return list ? std::move(list) : TextList(std::vector<std::string>()); }

// Fills the fields that every new resource needs. It is a template because Tags isn't a member of
// TavroResource: each kind brings its own or inherits it from ITavroResourceContainer. Both times
// stay 0.
template <typename Kind>
static std::shared_ptr<Kind> NewResource(std::string_view gameId, std::string_view name,
                                         const OptionalText &description, TextList tags) {
    auto resource = std::make_shared<Kind>();
    // An empty id marks a resource that the service doesn't know yet.
    resource->Id = "";
    resource->GameId = std::string(gameId);
    resource->Name = std::string(name);
    // A missing description becomes an empty text, so new resources never have null here.
    resource->Description = description.value_or("");
    resource->UpdatedBy = "";
    resource->Tags = OrNew(std::move(tags));
    return resource;
}

Template Template::Create(std::string_view templateId, const Dictionary &templateInputs, std::string_view versionId) {
    Template made;
    made.TemplateId = std::string(templateId);
    made.TemplateInputs = templateInputs;
    made.VersionId = std::string(versionId);
    return made;
}

// The content and the metadata are shared with the caller and may be null. The linked tests and
// modifications stay null, as they only come from the service. The parameter type is written
// TavroSdk::Template because inside TavroAction the plain name means the field.
std::shared_ptr<TavroAction> TavroAction::Create(std::string_view gameId, std::string_view name, std::string_view type,
                                                 Shared<TavroSdk::Template> content, Shared<ActionMetadata> metadata,
                                                 const OptionalText &description, const OptionalText &subcohortId,
                                                 TextList tags) {
    auto action = NewResource<TavroAction>(gameId, name, description, std::move(tags));
    action->Type = std::string(type);
    action->Template = std::move(content);
    action->Metadata = std::move(metadata);
    action->LinkedSubcohortId = subcohortId;
    return action;
}

// Extends the base clone, which has already set the name, id, description and times. The
// subcohort, tags, template and metadata are kept.
std::shared_ptr<TavroResource> TavroAction::CloneNew(std::string_view newName, const OptionalText &id) const {
    std::shared_ptr<TavroResource> clone = TavroResource::CloneNew(newName, id);
    // The cast is valid because the base method starts from Copy, which makes a TavroAction for
    // this type.
    auto &action = static_cast<TavroAction &>(*clone);
    // The links belong to the original action. Nothing refers to the clone yet, and null keeps
    // both fields out of what is written.
    action.LinkedAbTests = nullptr;
    action.LinkedModifications = nullptr;
    return clone;
}

// The state and the policy are stored unchecked. Actions and Cohorts stay null and Priority stays
// 0 until the caller sets them.
std::shared_ptr<TavroModification> TavroModification::Create(std::string_view gameId, std::string_view name,
                                                             std::string_view state, const OptionalText &description,
                                                             TextList tags, std::string_view cohortPolicy) {
    auto modification = NewResource<TavroModification>(gameId, name, description, std::move(tags));
    modification->State = std::string(state);
    modification->CohortPolicy = std::string(cohortPolicy);
    return modification;
}

// The map holds the modification's own list, not a copy, and its value is null if Actions is null.
OrderedMap<TextList> TavroModification::GetActionGroups() const { return {{"mod", Actions}}; }

// Groups stays null, so the caller must set it before calling GetActionGroups, which throws
// otherwise.
std::shared_ptr<TavroABTest> TavroABTest::Create(std::string_view gameId, std::string_view name, std::string_view state,
                                                 const OptionalText &description, TextList tags,
                                                 std::string_view cohortPolicy) {
    auto test = NewResource<TavroABTest>(gameId, name, description, std::move(tags));
    test->State = std::string(state);
    test->CohortPolicy = std::string(cohortPolicy);
    test->Hypothesis = test->SuccessCriteria = test->KeyMetric = "";
    test->IncludeAbTests = Dictionary();
    test->ExcludeAbTests = Dictionary();
    test->Modulus = 100;
    return test;
}

// Only a null map throws. A map without entries gives an empty result. Each value is the group's
// own list, which may be null.
OrderedMap<TextList> TavroABTest::GetActionGroups() const {
    if (!Groups)
        throw ArgumentError("The A/B test has no groups");
    OrderedMap<TextList> actions;
    for (const auto &[name, group] : *Groups)
        actions[name] = group.Actions;
    return actions;
}

// Unlike a new resource, a group keeps a null description as null. Null actions do become an empty
// list.
TavroABTest::ABTestGroup TavroABTest::ABTestGroup::Create(const OptionalText &description,
                                                          Shared<ModulusResult> modulusResults, TextList actions) {
    ABTestGroup group;
    group.Description = description;
    group.ModulusResults = std::move(modulusResults);
    group.Actions = OrNew(std::move(actions));
    return group;
}

using ModulusResult = TavroABTest::ABTestGroup::ModulusResult;

// Accepts null ranges, which ToString later rejects.
ModulusResult ModulusResult::Create(Shared<std::vector<Range>> ranges) { return {std::move(ranges)}; }

// Joins the ranges in their order: 0 to 24 and 50 to 74 give "([0, 24], [50, 74])". An empty list
// gives "()", and a null one throws.
std::string ModulusResult::ToString() const {
    if (!Ranges)
        throw ArgumentError("The modulus has no ranges");
    std::vector<std::string> texts;
    for (const Range &range : *Ranges)
        texts.push_back(range.ToString());
    return "(" + Join(", ", texts) + ")";
}

// Takes the ends as they are, without checking their order.
ModulusResult::Range ModulusResult::Range::Create(int32_t start, int32_t end) { return {start, end}; }

std::string ModulusResult::Range::ToString() const { return Format("[{0}, {1}]", Start, End); }

void ActionMetadata::Describe(TypeDescription<ActionMetadata> type) { type.Field<&ActionMetadata::IsCrm>("isCrm"); }

void TemplateInputs::ConfigChange::Describe(TypeDescription<ConfigChange> type) {
    type.Field<&ConfigChange::Deltas>("deltas");
}

void Template::Describe(TypeDescription<Template> type) {
    type.Field<&Template::TemplateId>("templateId")
        .Field<&Template::TemplateInputs>("templateInputs")
        .Field<&Template::VersionId>("versionId");
}

// Base adds the fields that all resources have, such as the id and the name. The last key says
// "subpopulation", the service's word for a subcohort, so it differs from the field's name on
// purpose.
void TavroAction::Describe(TypeDescription<TavroAction> type) {
    type.Base<TavroResource>()
        .Field<&TavroAction::Type>("type")
        .Field<&TavroAction::Tags>("tags")
        .Field<&TavroAction::Metadata>("metadata")
        .Field<&TavroAction::Template>("template")
        .Field<&TavroAction::LinkedAbTests>("linkedAbTests", OmitNull())
        .Field<&TavroAction::LinkedModifications>("linkedModifications", OmitNull())
        .Field<&TavroAction::LinkedSubcohortId>("linkedSubpopulationId", OmitNull());
}

void TavroSubcohort::Describe(TypeDescription<TavroSubcohort> type) {
    type.Base<TavroResource>()
        .Field<&TavroSubcohort::Tags>("tags")
        .Field<&TavroSubcohort::Expressions>("expressions")
        .Field<&TavroSubcohort::Metadata>("metadata")
        .Field<&TavroSubcohort::LinkedActions>("linkedActions");
}

// Not a TavroResource, so there is no Base call and the common fields are listed here in full. The
// same goes for Bundle and TavroAsset.
void Trigger::Describe(TypeDescription<Trigger> type) {
    type.Field<&Trigger::Id>("id")
        .Field<&Trigger::CrmId>("crmId")
        .Field<&Trigger::GameId>("gameId")
        .Field<&Trigger::Name>("name")
        .Field<&Trigger::Description>("description")
        .Field<&Trigger::Tags>("tags")
        .Field<&Trigger::Platforms>("platforms")
        .Field<&Trigger::UpdatedAt>("updatedAt")
        .Field<&Trigger::UpdatedBy>("updatedBy")
        .Field<&Trigger::CreatedAt>("createdAt")
        .Field<&Trigger::CreatedBy>("createdBy");
}

void Bundle::Describe(TypeDescription<Bundle> type) {
    type.Field<&Bundle::Id>("id")
        .Field<&Bundle::GameId>("gameId")
        .Field<&Bundle::Name>("name")
        .Field<&Bundle::Description>("description")
        .Field<&Bundle::Tags>("tags")
        .Field<&Bundle::Version>("version")
        .Field<&Bundle::Items>("items")
        .Field<&Bundle::UpdatedAt>("updatedAt")
        .Field<&Bundle::UpdatedBy>("updatedBy")
        .Field<&Bundle::CreatedAt>("createdAt")
        .Field<&Bundle::CreatedBy>("createdBy");
}

void TavroAsset::Describe(TypeDescription<TavroAsset> type) {
    type.Field<&TavroAsset::Id>("id")
        .Field<&TavroAsset::CreatedAt>("createdAt")
        .Field<&TavroAsset::CreatedBy>("createdBy")
        .Field<&TavroAsset::UpdatedAt>("updatedAt")
        .Field<&TavroAsset::UpdatedBy>("updatedBy")
        .Field<&TavroAsset::GameId>("gameId")
        .Field<&TavroAsset::Type>("type")
        .Field<&TavroAsset::Path>("path")
        .Field<&TavroAsset::Url>("url")
        .Field<&TavroAsset::Size>("size")
        .Field<&TavroAsset::Md5>("md5");
}

// ITavroResourceContainer has no description of its own. Its fields, from Priority to
// CohortPolicy, are therefore listed both here and for TavroABTest, and a field added there must
// be added to both.
void TavroModification::Describe(TypeDescription<TavroModification> type) {
    type.Base<TavroResource>()
        .Field<&TavroModification::LinkedActions>("linkedActions", OmitNull())
        .Field<&TavroModification::LinkedTriggers>("linkedTriggers", OmitNull())
        .Field<&TavroModification::LinkedBundles>("linkedBundles", OmitNull())
        .Field<&TavroModification::LinkedAssets>("linkedAssets", OmitNull())
        .Field<&TavroModification::Actions>("actions")
        .Field<&TavroModification::Priority>("priority")
        .Field<&TavroModification::State>("state")
        .Field<&TavroModification::Tags>("tags")
        .Field<&TavroModification::Cohorts>("cohorts")
        .Field<&TavroModification::CohortPolicy>("cohortPolicy");
}

void ModulusResult::Range::Describe(TypeDescription<Range> type) {
    type.Field<&Range::Start>("start").Field<&Range::End>("end");
}
void ModulusResult::Describe(TypeDescription<ModulusResult> type) { type.Field<&ModulusResult::Ranges>("ranges"); }
// The group's name isn't among the fields, since it is the key in the test's Groups map.
void TavroABTest::ABTestGroup::Describe(TypeDescription<ABTestGroup> type) {
    type.Field<&ABTestGroup::Description>("description")
        .Field<&ABTestGroup::ModulusResults>("modulusResults")
        .Field<&ABTestGroup::Actions>("actions");
}

// None of these fields is marked with OmitNull, unlike the linked lists of a modification.
void TavroABTest::Describe(TypeDescription<TavroABTest> type) {
    type.Base<TavroResource>()
        .Field<&TavroABTest::Priority>("priority")
        .Field<&TavroABTest::State>("state")
        .Field<&TavroABTest::Tags>("tags")
        .Field<&TavroABTest::Hypothesis>("hypothesis")
        .Field<&TavroABTest::SuccessCriteria>("successCriteria")
        .Field<&TavroABTest::KeyMetric>("keyMetric")
        .Field<&TavroABTest::Cohorts>("cohorts")
        .Field<&TavroABTest::CohortPolicy>("cohortPolicy")
        .Field<&TavroABTest::IncludeAbTests>("includeAbTests")
        .Field<&TavroABTest::ExcludeAbTests>("excludeAbTests")
        .Field<&TavroABTest::TestIdentifier>("testIdentifier")
        .Field<&TavroABTest::ModulusIdentifier>("modulusIdentifier")
        .Field<&TavroABTest::Modulus>("modulus")
        .Field<&TavroABTest::ModulusSalt>("modulusSalt")
        .Field<&TavroABTest::Groups>("groups");
}

}
