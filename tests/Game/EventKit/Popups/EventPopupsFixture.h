#pragma once

#include "Game/EventKit/EventOfFacts.h"
#include "Game/UI/PopupsFixture.h"

#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

struct PendingRewards : Norvex::IRewardFlowManager {
    std::shared_ptr<Config> NewDefaultRewardPopupConfig() const override {
        const auto config = std::make_shared<Config>();
        config->type = Gift;
        config->AnalyticsName = "rewards";
        return config;
    }
    const Type &DefaultRewardPopupConfigType() const override { return Type::Of<Config>(); }
    const RewardList &Rewards() const override { return rewards; }
    RewardList GetRewards(const Sources &) const override { return rewards; }
    void AddReward(std::shared_ptr<Norvex::RewardFlowData>) override {}
    void RemoveReward(const Norvex::RewardFlowData &) override {}
    void ShowPopup(const Sources &, Norvex::RewardShowOptions) override {}
    void SetPopupRewardSetData(Config &config, const Sources &, std::shared_ptr<Norvex::RewardSetData> data) override {
        if (const auto presenting = dynamic_cast<Norvex::IRewardSetDataPopupConfig *>(&config))
            presenting->SetRewardSetData(data);
    }
    void RemoveRewards(const Config &) override { rewards.clear(); }
    void RemoveRewards(Norvex::IRewardSource &) override {}
    RewardList rewards = {nullptr};
};

inline const TypeRegistration
    eventPopupClass(Foundation::Detail::sourceOf<ScriptableEventPopupConfig<PlainEventPopupConfig<Gift>>>,
                    "Tests.EventPopup", __FILE__);

class EventPopupsTest : public PopupsTest {
protected:
    // Creates a flow with a popup for each name. The flow's fields are called like the popups, followed by
    // "PopupConfig".
    template <typename T = EventPopupUIFlow>
    T &Flow(std::string_view type, Norvex::IEventModel &model, std::initializer_list<std::string_view> names) {
        std::string fields;
        for (const std::string_view name : names)
            fields += Format(
                R"(, "{0}PopupConfig": "#{0}", "#{0}": {{"type": "Tests.EventPopup", "data": {{"AnalyticsName": "{0}"}} }})",
                name);
        T &flow = Make<T>(Format(R"({{"type": "{0}" {1} }})", type, fields));
        flow.SetEventModel(&model);
        return flow;
    }
    std::string Play(Norvex::IUIFlow &flow) {
        int timesComplete = 0;
        flow.Begin([&] { ++timesComplete; });
        const std::string shown = Join(",", CloseAll());
        EXPECT_EQ(timesComplete, 1) << shown;
        return shown;
    }

    struct FlowCase {
        std::string_view type;
        // A popup field that the UI flow has besides "startPopupConfig" and "endPopupConfig"; may be empty.
        std::string_view ownField;
        std::string_view facts;
        // The expected popup: "start", "end", "own", the type of another popup, or the text of a message.
        std::string_view expected;
    };
    // Checks that each case's flow first shows the expected popup. Its event has the properties in the case's `facts`.
    template <typename Event>
    void ExpectFlows(std::initializer_list<FlowCase> cases) {
        Event &event = events.Add<Event>("event");
        for (const auto &[type, ownField, facts, expected] : cases) {
            auto &flow = Make<EventPopupUIFlow>(Format(
                R"({{"type": "{0}", "startPopupConfig": "#start", "endPopupConfig": "#end", "{1}": "#own",
                "#start": {{"type": "Tests.EventPopup", "data": {{"AnalyticsName": "start"}} }},
                "#end": {{"type": "Tests.EventPopup", "data": {{"AnalyticsName": "end"}} }},
                "#own": {{"type": "Tests.EventPopup", "data": {{"AnalyticsName": "own"}} }} }})",
                type, ownField.empty() ? "lockedPopupConfig" : ownField));
            flow.SetEventModel(&event);
            Facts::Are(facts);
            // While another popup is open, the flow's popup waits in the popup service, where it needs no template.
            Open(ConfigOf(Quiz, "open"));
            flow.Begin({});
            const auto config = popups->NextPopup();
            ASSERT_TRUE(config) << type << " " << facts;
            const auto message = dynamic_cast<BasicMessagePopupConfig *>(config.get());
            const std::string name = config->type == Gift ? config->AnalyticsName : ToText(config->type);
            EXPECT_EQ(message ? message->mainText : name, expected) << type << " " << facts;
            popups->ClearNextPopup();
            CloseAll();
        }
    }

    // Checks that the event grants its rewards when a sequence chooses the popup. If the event is inactive or has no
    // rewards, there must be no popup. `grant` names the event's function that grants the rewards.
    void ExpectGrantWhenChosen(std::string_view candidateType, std::string_view grant, std::string_view screenTitle) {
        Provide<Norvex::IRewardFlowManager, PendingRewards>();
        SequencedPopup &candidate =
            Make<ScriptableSequencedPopup<>>(Format(R"({{"type": "{0}", "data": {{"scriptablePopupConfig": "#popup"}},
            "#popup": {{"type": "ScriptableMajorRewardFlowPopupConfig", "data": {{"title": "gift"}} }} }})",
                                                    candidateType))
                .UntypedPopup();
        Facts::Are(Format("{0} Inactive", grant));
        EXPECT_FALSE(candidate.CreatePopupConfig(nullptr));
        Facts::Are("");
        EXPECT_FALSE(candidate.CreatePopupConfig(nullptr));
        Facts::Are(grant);
        const auto config = std::dynamic_pointer_cast<MajorRewardFlowPopupConfig>(candidate.CreatePopupConfig(nullptr));
        ASSERT_TRUE(config);
        EXPECT_EQ(config->title, "gift");
        ASSERT_TRUE(config->RewardSetData());
        EXPECT_EQ(config->RewardSetData()->rewardsScreenTitleTextKey, screenTitle);
    }

    FakeEventModelManager &events = Provide<Norvex::IEventModelManager, FakeEventModelManager>();
};

}
