/*
 * Checks how the Tavro records turn into JSON and back, and the small operations they offer
 * without a service. Written records are compared as exact text, so the order of the keys and the
 * difference between null, an empty list and a missing key all count. Reading is checked for
 * nested links, null lists and numbers out of range. The remaining tests cover the identifiers of
 * a device group, cloning, the collecting of action ids and the one-line texts of rules.
 */
#include "Foundation/Json.h"
#include "TavroSdk/Records/ServiceDocuments.h"
#include "TavroSdk/Records/TavroCohort.h"
#include "TavroSdk/Records/TavroDeviceGroup.h"

#include "CommonSdk/Utils/JsonExtensions.h"

#include <gmock/gmock.h>

namespace Kelvane::TavroSdk {
namespace {

using CommonSdk::FromJson;
using CommonSdk::ToJson;
using testing::ElementsAre;

TEST(TavroRecords, NewOnesAreWrittenWithAllThatTheServiceExpects) {
    // Each case holds the text produced by the code beside the text wanted, so a new record needs
    // just one more entry.
    struct {
        // Unset values aren't all written alike. A new modification has "tags" as [] but "cohorts"
        // as null, and the linked lists don't appear at all. In the last case a weight of 0 is
        // written, while the action "b", which was given none, has no "weight" key.
        std::string written, expected;
    } const cases[]{
        {ToJson(*TavroModification::Create("tarrowby", "M", "Setup")),
         R"({"id":"","gameId":"tarrowby","name":"M","description":"","updatedAt":0,"updatedBy":"","createdAt":0,)"
         R"("actions":null,"priority":0,"state":"Setup","tags":[],"cohorts":null,"cohortPolicy":"AND"})"},
        {ToJson(*TavroABTest::Create("tarrowby", "T", "QA", "Why", TextList({"a"}), "OR")),
         R"({"id":"","gameId":"tarrowby","name":"T","description":"Why","updatedAt":0,"updatedBy":"","createdAt":0,)"
         R"("priority":0,"state":"QA","tags":["a"],"hypothesis":"","successCriteria":"","keyMetric":"","cohorts":null,)"
         R"("cohortPolicy":"OR","includeAbTests":{},"excludeAbTests":{},"testIdentifier":null,)"
         R"("modulusIdentifier":null,"modulus":100,"modulusSalt":null,"groups":null})"},
        {ToJson(*TavroAction::Create("tarrowby", "A", Constants::ActionType::ConfigChange,
                                     Template::Create(Constants::TemplateId::ConfigChange, {{"deltas", List{1}}}),
                                     ActionMetadata())),
         R"({"id":"","gameId":"tarrowby","name":"A","description":"","updatedAt":0,"updatedBy":"","createdAt":0,)"
         R"("type":"configChange","tags":[],"metadata":{"isCrm":false},"template":{"templateId":"raw-config-change",)"
         R"("templateInputs":{"deltas":[1]},"versionId":"0"}})"},
        {ToJson(TavroDeviceGroup()),
         R"({"id":"","gameId":null,"name":null,"description":null,"tags":[],"clientIds":[],"devices":[],"ostrels":[],)"
         R"("playerIds":[],"forced":{"modifications":[],"abtests":{}},"allowed":{"modifications":[],"abtests":{}},)"
         R"("blocked":{"modifications":[],"abtests":[]},"createdAt":0,"createdBy":null,"updatedAt":0,)"
         R"("updatedBy":null})"},
        {ToJson(RequestBody<TavroPendingChanges>(TavroPendingChanges())),
         R"({"data":{"overrideObjects":null,"roots":null}})"},
        {ToJson(TavroPendingChanges::PendingObjects()), R"({"modifications":[]})"},
        {ToJson(TavroTrigger::SubTrigger{"random", std::vector{TavroTrigger::SubTrigger::ActionInfo{"a", 0}, {"b"}}}),
         R"({"type":"random","actions":[{"id":"a","weight":0},{"id":"b"}]})"},
    };
    for (const auto &[written, expected] : cases)
        EXPECT_EQ(written, expected);
}

TEST(TavroRecords, TheFlagsOfAClassOfRootsAreWritten) {
    struct Flags : TavroPendingChanges::Roots {
        // Plain Roots are written as {}. The flag gets into the text because the field keeps the
        // derived object and calls its override; a copy cut down to the base would lose it.
        Value ToValue() const override { return Dictionary{{"leagues", true}}; }
    };
    TavroPendingChanges changes;
    changes.roots = std::make_shared<Flags>();
    EXPECT_EQ(ToJson(changes), R"({"overrideObjects":null,"roots":{"leagues":true}})");
}

TEST(TavroRecords, WhatTheServiceSendsIsReadWithAllThatIsLinked) {
    // The total of 12 is larger than the one entry sent, so it can't be taken as the length of the
    // list. The sample also has a key that no field takes, a null list, and an action that links
    // back to its own modification.
    const auto page = FromJson<Responses<TavroModification>>(R"({"total": 12, "data": [{"id": "m1", "href": "/m1",
        "data": {"id": "m1", "name": "Bees", "unknown": 3, "tags": null, "updatedAt": 1700000000000,
            "linkedActions": [{"id": "a1", "type": "configChange", "linkedModifications": [{"id": "m1"}],
                "template": {"templateInputs": {"deltas": [{"x": [1]}]}}}],
            "linkedTriggers": [{"id": "t1", "updatedAt": 5}],
            "linkedAssets": [{"id": "f1", "data": {"id": "f1", "size": 12}}]}}]})");
    EXPECT_EQ(page.Total, 12);
    const TavroModification &modification = *page.Data->at(0).Data;
    EXPECT_EQ(modification.ToString(), "Bees:m1");
    // This number doesn't fit into 32 bits, so the field has to be wider.
    EXPECT_EQ(modification.UpdatedAt, 1700000000000);
    EXPECT_FALSE(modification.Tags);
    const TavroAction &action = *modification.LinkedActions->at(0);
    // The link back is a record of its own, filled with just what the JSON gave for it, here the
    // id.
    EXPECT_EQ(action.LinkedModifications->at(0)->Id, "m1");
    EXPECT_EQ(Json::Stringify(action.Template->TemplateInputs), R"({"deltas":[{"x":[1]}]})");
    EXPECT_EQ(modification.LinkedAssets->at(0).Data->Size, 12);

    // A trigger's time has a smaller range than a modification's: 5 was read above, but
    // 1700000000000 is refused. One bad number in a linked record makes the whole read fail.
    EXPECT_THROW(FromJson<TavroModification>(R"({"linkedTriggers": [{"updatedAt": 1700000000000}]})"), Error);
    // 1e30 is far beyond the largest 64-bit integer, about 9.2e18, and gives an error rather than
    // a cut-off value.
    EXPECT_THROW(FromJson<TavroModification>(R"({"updatedAt": 1e30})"), Error);
}

TEST(TavroRecords, AGroupWhoseListsAreNullKeepsWhatCannotBeNone) {
    auto group = FromJson<TavroDeviceGroup>(R"({"ostrels": null, "forced": null, "allowed": {"modifications": null}})");
    // A list that came as null stays null: adding to it returns false and doesn't create it.
    EXPECT_FALSE(group.AddIdentifier(TavroDeviceGroup::IdentifierType::Ostrel, "o"));
    EXPECT_FALSE(group.ContainsIdentifier(TavroDeviceGroup::IdentifierType::Ostrel, "o"));
    // Both counts have to cope with the null parts and take them as zero.
    EXPECT_EQ(group.NumMarked() + group.GetTotalIdentifierCount(), 0);
}

TEST(TavroRecords, AnIdentifierIsOnceInTheListOfItsKind) {
    using Kind = TavroDeviceGroup::IdentifierType;
    TavroDeviceGroup group;
    EXPECT_TRUE(group.AddIdentifier(Kind::PlayerId, "p"));
    // False means that nothing was added, be it for a duplicate or, in the next line, for an empty
    // identifier.
    EXPECT_FALSE(group.AddIdentifier(Kind::PlayerId, "p"));
    EXPECT_FALSE(group.AddIdentifier(Kind::PlayerId, ""));
    // An enum can hold a number outside its named values. This one is accepted, and the identifier
    // lands in Devices.
    EXPECT_TRUE(group.AddIdentifier(Kind(17), "d"));
    EXPECT_THAT(*group.PlayerIds, ElementsAre("p"));
    EXPECT_THAT(*group.Devices, ElementsAre("d"));
    EXPECT_EQ(group.GetTotalIdentifierCount(), 2);
    // Removal looks only in the list of the kind it is given. "p" is a player id, so it isn't
    // found among the client ids and stays where it is.
    EXPECT_FALSE(group.RemoveIdentifier(Kind::ClientId, "p"));
    EXPECT_TRUE(group.RemoveIdentifier(Kind::PlayerId, "p"));
    EXPECT_TRUE(group.PlayerIds->empty());
}

TEST(TavroRecords, AClonedActionSharesItsListsAndForgetsWhoHasTheSource) {
    TavroAction action;
    action.Id = "a1";
    action.Name = "Bees";
    action.CreatedAt = 5;
    action.Tags = std::vector<std::string>();
    action.LinkedSubcohortId = "s";
    action.LinkedAbTests = std::vector<Shared<TavroABTest>>();
    // CloneNew returns a pointer to a base type, so the cast is needed to reach the fields of an
    // action.
    const auto clone = std::dynamic_pointer_cast<TavroAction>(action.CloneNew("Wasps"));
    // The clone is shallow. Its tags are the very list of the source, so this push shows up in the
    // source as well.
    clone->Tags->push_back("new");
    EXPECT_THAT(*action.Tags, ElementsAre("new"));
    EXPECT_EQ(clone->ToString(), "Wasps:???");
    // The note is appended to the source's description, which is unset here, so the text starts
    // with the separator.
    EXPECT_EQ(clone->Description, "; Cloned from Bees:a1");
    EXPECT_EQ(clone->CreatedAt, 0);
    EXPECT_EQ(clone->LinkedSubcohortId, "s");
    // The link to a subcohort is copied, but the list of tests that hold the source isn't, as they
    // don't hold the clone.
    EXPECT_FALSE(clone->LinkedAbTests);
    EXPECT_EQ(action.CloneNew("Wasps", "a2")->Id, "a2");
}

TEST(TavroRecords, AFingerprintBringsTheActionsOfItsModificationsAndOfAllVariants) {
    const auto modification = std::make_shared<TavroModification>();
    modification->Actions = {{"1", "2"}};
    const auto test = std::make_shared<TavroABTest>();
    // Groups that are unset are an error here, not an empty result, so they have to be set before
    // the actions are asked for.
    EXPECT_THROW(test->GetActionGroups(), ArgumentError);
    // B stands before A on purpose: the map keeps the order of insertion, so "3" comes out before
    // "4".
    test->Groups = OrderedMap<TavroABTest::ABTestGroup>{{"B", TavroABTest::ABTestGroup::Create("", nullptr, {{"3"}})},
                                                        {"A", {.Actions = {{"4"}}}}};
    // The fingerprint picks variant A for "t", yet the actions of B are collected too. "m" and "t"
    // are each named in both lists without repeating an action, and "gone", which isn't among the
    // resources, is passed over.
    const auto fingerprint =
        FromJson<TavroFingerprint>(R"({"mods": ["m", "t", "gone"], "abtests": {"t": "A", "m": "B"}})");
    ResourceMap resources;
    resources.Add("m", modification);
    resources.Add("t", test);
    EXPECT_THAT(fingerprint.GetAllActionIds(resources), ElementsAre("1", "2", "3", "4"));
    // A modification without actions doesn't throw as the test without groups does; its entry is
    // null.
    EXPECT_EQ(TavroModification().GetActionGroups()["mod"], nullptr);
}

TEST(TavroRecords, RulesAreShownInOneLine) {
    const auto cohort = FromJson<TavroCohort>(R"({
        "platforms": {"include": ["ios", "linux"]}, "countries": {"include": [], "exclude": ["NZ"]}, "locales": {},
        "appVersions": {"include": ["1.2", null, {"min": "2.0", "max": "3"}, {}, {"min": null, "max": "3"}]},
        "sessionCnt": {"include": [{"from": 3, "to": 50}]},
        "customCohortProperties": {"plain": {"expression": "a > 1"}, "full": {"type": "num",
            "strProperty": {"exclude": ["x"]}, "numProperty": {"include": [{"from": 0.5}]}}}})");
    EXPECT_EQ(cohort.Platforms->ToString(), "Include: ios linux ");
    // An include list that is present but empty still gets its heading, whereas the locales, with
    // neither list, give an empty text.
    EXPECT_EQ(cohort.Countries->ToString(), "Include: Exclude: NZ ");
    EXPECT_EQ(cohort.Locales->ToString(), "");
    // The null entry adds nothing, and the upper end of a range isn't part of the text. A range
    // without a minimum leaves the word "min" with nothing after it, hence the two spaces at the
    // end.
    EXPECT_EQ(cohort.AppVersions->ToString(), "Include: 1.2 min 2.0 min  ");
    EXPECT_EQ(cohort.SessionCount->ToString(), "Include: from 3 to 50 ");
    const auto &properties = *cohort.CustomCohortProperties;
    EXPECT_EQ(properties.Find("plain")->ToString(), "Expression: a > 1");
    // A property with typed rules keeps the expression heading even when it has none. The range
    // has no upper end, so the "to" is left out.
    EXPECT_EQ(properties.Find("full")->ToString(),
              "Expression: , StrProperty: Exclude: x , NumProperty: Include: from 0.5 ");

    using ModulusResult = TavroABTest::ABTestGroup::ModulusResult;
    EXPECT_EQ(ModulusResult::Create(std::vector{ModulusResult::Range{0, 49}, {50, 99}}).ToString(),
              "([0, 49], [50, 99])");
}

}
}
