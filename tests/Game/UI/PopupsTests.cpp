#include "Engine/ScreensFixture.h"
#include "Game/GameFixture.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/UI/Screens/UIManager.h"
#include "Foundation/Describe.h"
#include "Game/UI/BasicMessagePopup.h"
#include "Game/UI/PopupManager.h"
#include "Hostside/Window/Input.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using namespace Norvex;

namespace Tarrowby {

namespace {

enum TestPopupType : int32_t { Gift = 1, Toast, Missing, Quiz };

struct TestConfig : PopupConfig {
    explicit TestConfig(int32_t newType) { type = newType; }
    bool Valid() const override { return isValid; }
    bool isValid = true;
    bool isAccepted = true;
};

struct TestPopup : BasePopup<TestConfig> {
    static void Describe(TypeDescription<TestPopup> type) { type.Base<BasePopup>(); }
    bool Setup() override { return Config().isAccepted; }
};
DESCRIBED_TYPE(TestPopup, "Tests.TestPopup")

class PopupsTest : public ScreensTest {
protected:
    PopupsTest() {
        Write("popup", R"({"type": "Template", "object": {"components": {"Tests.TestPopup": {}}}})");
        services.BindInstance(Load<PopupFactory>("popups", R"({"type": "PopupFactory",
            "definitions": ["#gift", "#toast", "#quiz"],
            "#gift": {"type": "PopupDefinition", "id": 1, "template": "popup"},
            "#toast": {"type": "PopupDefinition", "id": 2, "template": "popup", "toast": true},
            "#quiz": {"type": "PopupDefinition", "id": 4, "template": "popup"}})"));
        services.Bind<IUserInterfaceService, UIManager>().Bind<IPopupService, PopupManager>();
    }

    // Its answers are written down.
    std::shared_ptr<TestConfig> ConfigOf(int32_t type, std::string name) {
        const auto config = std::make_shared<TestConfig>(type);
        config->closeActions.push_back([this, name] { answers.push_back(name + " no"); });
        config->affirmativeActions.push_back([this, name] { answers.push_back(name + " yes"); });
        return config;
    }
    AbstractPopup *Open(const std::shared_ptr<TestConfig> &config) {
        popups->SetNextPopup(config);
        Step(2);
        return popups->CurrentPopup();
    }
    bool IsInputBlocked() const { return Services::Blockade()->IsBlocked(BlockadeType::Input); }

    ServiceRef<IPopupService> popups;
    std::vector<std::string> answers;
};

}

TEST_F(PopupsTest, OneFollowsTheOtherAndEachIsUsedAgain) {
    const auto first = ConfigOf(Gift, "first"), second = ConfigOf(Quiz, "second");
    popups->SetNextPopup(first);
    EXPECT_TRUE(popups->Showing() && IsInputBlocked()) << "from the start";
    Step(2);
    AbstractPopup *gift = popups->CurrentPopup();
    ASSERT_TRUE(gift && gift->Config() == first);

    popups->SetNextPopup(second);
    popups->SetNextPopup(ConfigOf(Gift, "third"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Next Popup is already set")));
    gift->Affirmative();
    gift->Close();
    EXPECT_THAT(answers, ElementsAre("first yes"));
    Step(2);
    ASSERT_EQ(popups->CurrentPopupConfig(), second);
    EXPECT_TRUE(popups->HasPopupConfigTypeOnStack(Quiz) && !popups->HasPopupConfigTypeOnStack(Gift));

    // Over the one that is open.
    EXPECT_TRUE(popups->DisplayImmediate(ConfigOf(Gift, "fourth")));
    EXPECT_EQ(popups->CurrentPopup(), gift) << "the same one, at once";
    gift->Close();
    EXPECT_EQ(popups->CurrentPopupConfig(), second);
    EXPECT_TRUE(IsInputBlocked());
    popups->CurrentPopup()->Close();
    EXPECT_THAT(answers, ElementsAre("first yes", "fourth no", "second no"));
    EXPECT_FALSE(popups->Showing() || IsInputBlocked());
}

TEST_F(PopupsTest, WhatCannotOpenLeavesNothingBehind) {
    const auto invalid = ConfigOf(Gift, "invalid"), refused = ConfigOf(Gift, "refused");
    invalid->isValid = refused->isAccepted = false;
    EXPECT_FALSE(popups->DisplayImmediate(nullptr) || popups->DisplayImmediate(invalid));
    EXPECT_EQ(Open(refused), nullptr);
    EXPECT_EQ(Open(ConfigOf(Missing, "missing")), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("config is null"), HasSubstr("Setup returned false. configType: 1"),
                                          HasSubstr("futurePopup value is null: 3")));
    EXPECT_THAT(answers, ElementsAre("refused no"));
    EXPECT_FALSE(popups->Showing() || IsInputBlocked());

    const auto open = ConfigOf(Gift, "open");
    ASSERT_TRUE(Open(open));
    EXPECT_FALSE(popups->DisplayImmediate(open) || popups->DisplayImmediate(ConfigOf(Gift, "twin")));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("already in the view stack"), HasSubstr("config.Type(1) ==")));
    // The slot holds one that is not valid when its turn comes.
    popups->SetNextPopup(ConfigOf(Quiz, "late"));
    std::static_pointer_cast<TestConfig>(popups->NextPopup())->isValid = false;
    popups->CurrentPopup()->Close();
    EXPECT_FALSE(popups->Showing() || IsInputBlocked());
}

TEST_F(PopupsTest, AnActionMayOpenTheNextPopup) {
    const auto first = ConfigOf(Gift, "first"), second = ConfigOf(Quiz, "second");
    first->usePooling = false;
    first->closeActions = {[&] { popups->DisplayImmediate(second); }};
    const Ref<AbstractPopup> popup = Open(first);
    popup->Close();
    EXPECT_TRUE(IsInputBlocked()) << "while the second one is made";
    Step(2);
    EXPECT_FALSE(popup);
    EXPECT_EQ(popups->CurrentPopup()->Config(), second);
}

TEST_F(PopupsTest, ToastsLeaveTheInputFree) {
    ASSERT_TRUE(Open(ConfigOf(Toast, "toast")));
    EXPECT_FALSE(IsInputBlocked());
    EXPECT_TRUE(popups->DisplayImmediate(ConfigOf(Gift, "gift")));
    Step(2);
    EXPECT_TRUE(IsInputBlocked());
    popups->CurrentPopup()->Close();
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(PopupsTest, AllCanBeClearedOrLeftWithTheScreen) {
    int timesCleared = 0;
    const Action count = [&] { ++timesCleared; };
    popups->ClearPopups(count);
    EXPECT_EQ(timesCleared, 1) << "at once";

    Open(ConfigOf(Gift, "below"));
    popups->DisplayImmediate(ConfigOf(Quiz, "above"));
    Step(2);
    popups->ClearPopups(count);
    EXPECT_EQ(timesCleared, 2);
    EXPECT_FALSE(popups->Showing() || popups->CurrentPopup());
    EXPECT_THAT(answers, IsEmpty());

    ASSERT_TRUE(Open(ConfigOf(Gift, "left")));
    ServiceRef<IUserInterfaceService>()->ClearViewStack();
    Services::Event()->Dispatch<RootCanvasViewChangedEvent>();
    EXPECT_THAT(answers, ElementsAre("left no"));
    EXPECT_FALSE(popups->Showing());
}

// With the game's own services and templates.
TEST_F(GameTest, AMessageComesAndGoesInAMoment) {
    const auto config = std::make_shared<BasicMessagePopupConfig>();
    config->title = "Sold out";
    config->affirmativeText = "Fine";
    int timesRead = 0;
    config->affirmativeActions.push_back([&] { ++timesRead; });
    const ServiceRef<IPopupService> popups;
    for (int time = 1; time <= 2; ++time) {
        ASSERT_TRUE(popups->DisplayImmediate(config));
        Step(2);
        const AbstractPopup *popup = popups->CurrentPopup();
        ASSERT_TRUE(popup);
        const Transform *card = popup->GetTransform()->Find("Card");
        Step(12);
        EXPECT_GT(card->LocalScale().x, 1) << "it swings a little beyond its size";
        Step(4);
        EXPECT_FLOAT_EQ(card->LocalScale().x, 1);
        EXPECT_TRUE(card->Find("Title")->Host()->IsActiveSelf());
        EXPECT_FALSE(card->Find("Scroll/Page/Body")->Host()->IsActiveSelf() ||
                     card->Find("Close")->Host()->IsActiveSelf());

        card->Find("Buttons/Accept")->GetComponent<Button>()->Click();
        Step(8);
        EXPECT_TRUE(popup->Hiding());
        Step(3);
        EXPECT_EQ(timesRead, time);
        EXPECT_FALSE(popups->Showing() || popup->Host()->IsActiveSelf());
    }

    ASSERT_TRUE(popups->DisplayImmediate(config));
    Step(20);
    Hostside::Input::PostKey(KeyCode::Escape, true);
    Step(12);
    EXPECT_FALSE(popups->Showing());
    EXPECT_EQ(timesRead, 2) << "going back is no answer";
}

}
