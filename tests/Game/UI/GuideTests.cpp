/*
 * Plays short guides on a small scene, a screen with a label and a button, and checks what they
 * light and what they leave behind. The fixture builds the scene, AddGuide puts a guide on the
 * screen and fills in its fields, and the test supplies the steps before it calls PlayFtue. Clicks
 * move a guide on, and Step lets frames pass for work that is not done at once. The last test
 * treats a scrim that moves what it lights under another parent.
 */
#include "Game/UI/Guides/FtueBuilder.h"
#include "Game/UI/Guides/SimpleReparentingTutorialScrim.h"

#include "Engine/EngineFixture.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

namespace {

// The first step lights a label with a darker patch behind it. The second step lights a button that ends the guide.
struct TwoStepGuide final : FtueBuilder {
    int32_t FtueStepCount() const override { return 2; }
    void SetupFtueStep(const std::string &id, int32_t step) override {
        heard += id + std::to_string(step) + " ";
        if (step == 0)
            AddSpotlight(label, 2, true);
        else
            AddContinueButton(button);
    }

    SceneObject *label = nullptr;
    Button *button = nullptr;
    std::string heard;
};

struct GuideTest : Norvex::EngineTest {
    struct KeysAsTexts final : Norvex::ITranslationService {
        std::string Translate(std::string_view key) override { return std::string(key); }
        std::string TranslateWith(std::string_view key, std::span<const FormatArgument>) override {
            return std::string(key);
        }
    };

    GuideTest() {
        services.BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
        screen->AddComponent<Canvas>();
        label->GetComponent<RectTransform>()->SetSize({100, 50});
    }

    template <typename T>
    T &AddGuide() {
        T *guide = screen->AddComponent<T>();
        const auto binder = ContentLoader::Current().Load<SimpleSpotlightBinder>("ui/kit/bubbles/Spotlight");
        // The fields are looked up by name in SpotlightGuide, so T has to derive from it. The
        // order of 10 set below is the base for the orders that the tests expect.
        SetField<SpotlightGuide>(guide, "spotlightBinderTemplate", ToValue(binder.Get()));
        SetField<SpotlightGuide>(guide, "sortingOrder", 10);
        return *guide;
    }
    // The button for a tap anywhere; null while it is inactive.
    static Button *Anywhere() {
        const SceneObject *object = SceneObject::Find("Anywhere");
        return object ? object->GetComponent<Button>() : nullptr;
    }
    // The sorting order of a lit element; -1 for other elements.
    static int OrderOf(const ComponentAccess *object) {
        // Having a Canvas is not enough to count as lit, because an element may have had its own
        // before the guide; the sorting override decides.
        const Canvas *canvas = object->GetComponent<Canvas>();
        return canvas && canvas->OverridesSorting() ? canvas->SortingOrder() : -1;
    }

    // These initialisers run before the constructor's body, which uses them. The screen comes
    // first because the other two are its children, and the last test relies on the label being
    // made before the button.
    SceneObject *screen = SceneObject::New("Screen");
    SceneObject *label = SceneObject::New<RectTransform>("Label", screen->GetTransform());
    Button *button = SceneObject::New("Button", screen->GetTransform())->AddComponent<Button>();
};

TEST_F(GuideTest, CodedGuidesTakeTurnsAndPutEverythingBack) {
    auto &guide = AddGuide<TwoStepGuide>();
    guide.label = label;
    guide.button = button;
    button->AddComponent<Canvas>()->SetSortingLayer("Debug");
    guide.PlayFtue([&] { guide.heard += "done "; }, "a");
    // This guide has to wait for the first one: its step is heard as b0 only after done.
    guide.PlayFtue([&] { guide.heard += "never"; }, "b");
    Step();
    const SceneObject &patch = *SceneObject::Find("Label_BoundingScrim");
    EXPECT_EQ(std::pair(OrderOf(label), OrderOf(&patch)), std::pair(13, 10));
    EXPECT_NEAR(patch.GetComponent<RectTransform>()->Width(), 126.3f, 0.1f);

    Anywhere()->Click();
    EXPECT_EQ(std::pair(OrderOf(label), OrderOf(button)), std::pair(-1, 11));
    EXPECT_FALSE(Anywhere());
    button->Click();
    // The second click follows without a frame in between. It must neither report done again nor
    // move the waiting guide past its step 0.
    button->Click();
    Step(30);
    EXPECT_EQ(guide.heard, "a0 a1 done b0 ");
    EXPECT_EQ(std::pair(OrderOf(label), OrderOf(button)), std::pair(13, -1));
    EXPECT_EQ(button->GetComponent<Canvas>()->SortingLayerName(), "Debug");

    guide.ResetFtue();
    EXPECT_FALSE(Anywhere());
    guide.Cleanup();
    Step();
    // The label had no Canvas before the guide lit it, so Cleanup has to take the added one away
    // again.
    EXPECT_FALSE(label->GetComponent<Canvas>() || SceneObject::Find("Screen_SpotlightBinder"));
}

TEST_F(GuideTest, StepsOfDataSortAndActivateWhatTheyLight) {
    auto &guide = AddGuide<SimpleFtueBuilder>();
    label->SetActive(false);
    auto &steps = FieldOf<std::vector<SimpleFtueBuilder::FtueStep>>(&guide, "steps");
    steps.resize(2);
    steps[0].activatedElements = {label};
    steps[0].elements = {button->Host()};
    // Later entries lie higher: the button gets 12 and the label 13.
    steps[0].elementSorting = {button->Host(), label};
    steps[1].continueButtons = {button};
    int completions = 0;
    guide.PlayFtue([&] { ++completions; });
    EXPECT_EQ(std::pair(OrderOf(button), OrderOf(label)), std::pair(12, 13));
    // The label is sorted at once but switched on only some frames later; leaving the step
    // switches it off again.
    EXPECT_FALSE(label->IsActiveSelf());
    Step(30);
    EXPECT_TRUE(label->IsActiveSelf());

    Anywhere()->Click();
    EXPECT_FALSE(label->IsActiveSelf() || Anywhere());
    button->Click();
    Step(30);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(button->GetComponent<Canvas>());
}

TEST_F(GuideTest, AReparentingScrimKeepsWhatIsLitWhileItWasFading) {
    Transform *above = SceneObject::New("Above")->GetTransform(), *one = label->GetTransform(),
              *other = button->GetTransform();
    const auto scrim = screen->AddComponent<SimpleReparentingTutorialScrim>();
    FieldOf<std::vector<SimpleReparentingTutorialScrim::TargetEntry>>(scrim, "targetEntries") = {{one, above},
                                                                                                 {other, above}};
    SetField(scrim, "scrim", ToValue(screen->AddComponent<Image>()));
    SetField(scrim, "tapToContinueButton", ToValue(SceneObject::New("Tap")->AddComponent<Button>()));
    scrim->ShowScrim({one});
    // The fade out is cut short by the next ShowScrim. The first element must still go home, and
    // the end of the old fade must not take the second one with it.
    scrim->HideScrim();
    scrim->ShowScrim({other});
    Step(20);
    EXPECT_EQ(above->Children(), std::vector{other});
    scrim->HideScrim();
    Step(20);
    EXPECT_EQ(screen->GetTransform()->Children(), (std::vector{one, other}));
}

}

}
