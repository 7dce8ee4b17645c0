/*
 * Builds campaign popups from JSON descriptions on a simulated stage and checks the scene objects
 * and events they produce. Make attaches listeners that write into one list, loads the popup and
 * runs ten frames. A test then opens the popup, steps the stage, looks elements up below the
 * canvas "CRMCanvas-test" and compares what was heard. Loading reports its faults through an
 * event, whereas opening throws them. Screen size, keys and time are set by the tests, and changes
 * show after the next frames.
 */
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"
#include "GameServices/crm/v3/popup/DefaultCustomerRelationshipPopup.h"
#include "GameServices/crm/v3/popup/transitions/TimerModule.h"
#include "GameServices/dlc/DownloadFolder.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"
#include "StandIns/Backend/TestBackend.h"

namespace gs::crm::v3::popup {

using testing::ElementsAre;

namespace {

// Hands paths back unchanged, so an element asks for exactly the address in its description.
struct PlainAssets final : AssetManager {
    void LoadAssets(const std::vector<std::string> &) override {}
    OptionalText resolvePath(const OptionalText &path) override { return path; }
};

// Builds the price from the sku, so the text of a label shows which product was asked for: "pack"
// gives "$ pack".
struct Prices final : mtx::StorekitHandler {
    bool IsReady() override { return true; }
    bool IsValid(std::string_view) override { return true; }
    OptionalText GetPrice(std::string_view sku) override { return "$ " + std::string(sku); }
    void StartPurchase(const std::shared_ptr<PendingPurchase> &) override {}
};

}

class CampaignPopups : public StageTest {
protected:
    CampaignPopups() {
        backend.Steer()->OnPath("GET", "/a.svg", [](const StandIns::Request &) {
            return StandIns::Answer::OfBytes(R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)",
                                             "image/svg+xml");
        });
        // An upright screen, exactly half the 600 by 800 reference resolution that Description
        // uses.
        Screen::SetSize({300, 400});
    }

    // Accepts the loose notation of these tests, with bare keys and single quotes. It is made
    // strict first, then the server's address is filled in, and only then is it parsed.
    static Dictionary Tree(std::string_view json) {
        return Json::Parse(ServerRoot::Fill(Json::ToStrict(json))).AsDictionary();
    }
    // A popup with both orientations and these assets. Assets without a place of their own are 60 by 30 at (10, 40).
    static Dictionary Description(std::string_view assets, std::string_view more = "") {
        // Doubled braces are literal ones for Format. `more` lands right behind the list of
        // assets, so it has to begin with a comma.
        const Dictionary description =
            Tree(Format("{{p: {{w: 400, h: 600, refRes: {{w: 600, h: 800}}}}, "
                        "l: {{w: 600, h: 400, refRes: {{w: 800, h: 600}}}}, assets: [{0}]{1}}}",
                        assets, more));
        // Only absent orientations are filled in. One that is given as null counts as present and
        // stays null, which the test of faulty descriptions relies on to get an element without a
        // place.
        for (const Value &asset : description["assets"].AsList()) {
            for (const char *orientation : {"p", "l"})
                if (!asset.AsDictionary().Has(orientation))
                    asset.AsDictionary().Set(orientation, Tree("{x: 10, y: 40, w: 60, h: 30, url: '{server}/a.svg'}"));
        }
        return description;
    }

    std::unique_ptr<DefaultCustomerRelationshipPopup> Make(const Dictionary &description,
                                                           const Dictionary &config = Dictionary()) {
        // The name "test" ends up in the name of the canvas, by which Find and the tests look it
        // up.
        auto popup = std::make_unique<DefaultCustomerRelationshipPopup>("test", description, helper, config);
        // The listeners have to be in place before Load, because a popup with nothing to load is
        // ready at once.
        popup->OnReady.Add([this] { heard.push_back("ready"); });
        popup->OnLoadError.Add([this](const std::exception_ptr &error) { heard.push_back(MessageOf(error)); });
        popup->OnOpen.Add([this] { heard.push_back("open"); });
        popup->OnClose.Add([this] { heard.push_back("closed"); });
        // Records the button's id first and then a line for each action with its target, or "none"
        // where it has no target.
        popup->OnButtonClicked.Add([this](const std::string &id, const std::vector<RelatedAction> &actions) {
            heard.push_back(id);
            for (const RelatedAction &related : actions)
                heard.push_back(related.action + " " + related.targetId.value_or("none"));
        });
        popup->Load();
        Step(10);
        return popup;
    }
    // Empties the list, so each check covers only what happened since the one before.
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    // The path starts below the canvas's Content, as in "portrait/img-card". Gives null when the
    // popup has no canvas, when nothing has that path, or when the object has no rectangle.
    static RectTransform *Find(std::string_view path) {
        const SceneObject *view = SceneObject::Find("CRMCanvas-test");
        return view ? dynamic_cast<RectTransform *>(view->GetTransform()->Find(Format("Content/{0}", path))) : nullptr;
    }

    // The order matters here: `helper` is built from `assets` and `prices`, and members are
    // initialised in the order of their declaration.
    TestBackend backend;
    PlainAssets assets;
    Prices prices;
    std::shared_ptr<actions::DisplayableActionHelper> helper =
        std::make_shared<actions::SaleActionHelper>(assets, prices);
    std::vector<std::string> heard;
};

// A fragment to be pasted into an element that shows text, without a comma at either end.
constexpr const char *font = "font: {url: 'fonts/Default', size: 20}, color: '#4A2C2A'";

TEST_F(CampaignPopups, ShowTheirElementsForTheScreensOrientation) {
    const auto popup = Make(Description(
        Format("{{type: 'img', id: 'card'}}, {{type: 'txt', id: 'words', text: 'Hi', align: 'left', {0}}}, "
               "{{type: 'price', id: 'cost', sku: 'pack', {0}}}, {{type: 'img', id: 'card', visible: false}},"
               "{{type: 'btn', id: 'ok', onClick: [{{action: 'show', targetId: 'card'}}, {{action: 'close'}}]}}",
               font),
        ", bg: {color: '0x102030', alpha: 51}"));
    EXPECT_THAT(Heard(), ElementsAre("ready"));
    // Several elements in two orientations name this picture, and one download has to serve them
    // all.
    EXPECT_EQ(backend.Requests("a.svg").size(), 1);
    popup->Open(false);
    // A listener added once the popup is open is not called, so "too late" must not appear after
    // the click further down.
    popup->OnButtonClicked.Add([this](const std::string &, const auto &) { heard.push_back("too late"); });
    Step();
    EXPECT_THAT(Heard(), ElementsAre("open"));

    const RectTransform *card = Find("portrait/img-card");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->AnchoredPosition(), Vector2(10, 40));
    EXPECT_EQ(card->Size(), Vector2(60, 30));
    // Half the reference resolution, so everything is half as large.
    EXPECT_FLOAT_EQ(card->LossyScale().x, 0.5f);
    const RectTransform *words = Find("portrait/txt-words");
    // The same y of 40 gives -40 for a text and 40 for a picture.
    EXPECT_EQ(words->AnchoredPosition(), Vector2(10, -40));
    EXPECT_EQ(words->GetComponent<Label>()->Text(), "Hi");
    EXPECT_EQ(words->GetComponent<Label>()->Alignment(), Alignment::MiddleLeft);
    EXPECT_EQ(Find("portrait/price-cost")->GetComponent<Label>()->Text(), "$ pack");
    const auto *background = SceneObject::Find("CRMCanvas-test")->GetComponent<Image>();
    // The colour 0x102030 splits into 16, 32 and 48, and the alpha of 51 out of 255 is 0.2.
    EXPECT_EQ(background->Color(), Color(16 / 255.f, 32 / 255.f, 48 / 255.f, 0.2f));

    Find("portrait/btn-ok")->GetComponent<Button>()->Click();
    EXPECT_THAT(Heard(), ElementsAre("ok", "show card", "close none"));
    // Hiding goes by id and reaches both orientations, also the one that is not on the screen.
    popup->HideAsset("card");
    EXPECT_FALSE(card->Host()->IsActiveSelf());
    EXPECT_FALSE(Find("landscape/img-card")->Host()->IsActiveSelf());
    // An id that no element has is ignored. The next call undoes the hiding, which is checked
    // after the screen has turned.
    popup->ShowAsset("nobody");
    popup->ShowAsset("card");

    // Turns the screen. It is now half of the 800 by 600 reference, so the scale is 0.5 again.
    Screen::SetSize({400, 300});
    Step(2);
    EXPECT_FALSE(Find("portrait")->Host()->IsActiveSelf());
    EXPECT_TRUE(Find("landscape/img-card")->Host()->IsActiveInHierarchy());
    EXPECT_FLOAT_EQ(Find("landscape")->LossyScale().x, 0.5f);

    // The popup was opened with false, so the back key does nothing. The next test opens with true
    // and gets the opposite.
    Input::PostKey(KeyCode::Escape, true);
    Step(2);
    EXPECT_THAT(Heard(), testing::IsEmpty());
    popup->Close();
    Step();
    EXPECT_THAT(Heard(), ElementsAre("closed"));
    EXPECT_FALSE(SceneObject::Find("CRMCanvas-test"));
}

TEST_F(CampaignPopups, OfOneOrientationWaitForItAndTheBackKeyCloses) {
    Dictionary description = Description("", ", bg: {color: '#000000'}");
    // Leaves only the landscape orientation, while the screen is still upright.
    description.Remove("p");
    const auto popup = Make(description, Tree("{ui: {enableAutoRotation: false}}"));
    // The popup has nothing to load, so it is ready at once.
    EXPECT_THAT(Heard(), ElementsAre("ready"));
    popup->Open(true);
    const auto *background = SceneObject::Find("CRMCanvas-test")->GetComponent<Image>();
    EXPECT_FALSE(background->IsEnabled());
    Screen::SetSize({400, 300});
    // With automatic rotation off, turning the screen is not enough. The background stays disabled
    // until the popup is told to take up the current orientation.
    Step(2);
    EXPECT_FALSE(background->IsEnabled());
    popup->ActivateCurrentOrientation();
    EXPECT_TRUE(background->IsEnabled());

    // Called only to drop the events so far, so that the next check sees nothing but the key.
    Heard();
    Input::PostKey(KeyCode::Escape, true);
    Step();
    // The key is reported like a button with an id of its own and a close action without a target.
    EXPECT_THAT(Heard(), ElementsAre("__back__", "close none"));
}

TEST_F(CampaignPopups, SlideInAndOut) {
    auto popup = Make(Description("{type: 'img', id: 'card'}", ", intro: {speed: 2, direction: 'up'}, "
                                                               "outro: {speed: 2, direction: 'left'}"));
    popup->Open(false);
    const RectTransform *content = Find("");
    const auto *canvas = dynamic_cast<RectTransform *>(SceneObject::Find("CRMCanvas-test")->GetTransform());
    // The canvas's first child is the content, the part that the animation moves.
    content = dynamic_cast<RectTransform *>(canvas->Child(0));
    const Vector2 start = content->AnchoredPosition();
    Step(15);
    // Sliding up starts one full canvas height below the resting place, so nothing shows in the
    // first frame.
    EXPECT_EQ(start, Vector2(0, -canvas->Size().y)) << "All of it is beyond the screen, whatever that one's shape";
    EXPECT_LT(content->AnchoredPosition().y, -0.3f);
    // After 15 frames the content is still on its way. After 40 it must rest at exactly zero, not
    // merely near it.
    Step(25);
    EXPECT_EQ(content->AnchoredPosition(), Vector2::Zero);
    EXPECT_THAT(Heard(), ElementsAre("ready", "open"));
    // The popup can be released before its closing animation has ended.
    popup->Close();
    popup = nullptr;
    Step(5);
    // Five frames after closing, the canvas is still sliding out although its popup object is
    // gone. It has to remove itself once the animation ends.
    EXPECT_TRUE(SceneObject::Find("CRMCanvas-test"));
    Step(40);
    EXPECT_FALSE(SceneObject::Find("CRMCanvas-test"));

    // A hidden popup closes without an animation.
    popup = Make(Description("", ", outro: {speed: 1, direction: 'down'}, intro: {speed: -1, direction: ''}"));
    popup->Open(false);
    popup->Hide();
    popup->Close();
    // No frame has run since Close, so the closing must have been reported within that call.
    EXPECT_THAT(Heard(), ElementsAre("ready", "open", "closed"));

    // A popup whose closing animation is invalid closes at once.
    popup = Make(Description("", ", outro: {speed: 1, direction: 'out'}"));
    popup->Open(false);
    popup->Close();
    Step();
    EXPECT_THAT(Heard(), ElementsAre("ready", "open", "closed"));
    EXPECT_FALSE(SceneObject::Find("CRMCanvas-test"));
    // The invalid direction is logged as an error, yet the popup was reported closed and its
    // canvas is gone after one frame.
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("cannot slide out")));
}

// A popup that is released before its film has loaded takes the film's player with it.
TEST_F(CampaignPopups, LeaveNoFilmBehindThatWasStillComing) {
    // The film never arrives, so the popup is certain to be still loading when it is released.
    backend.AddFault("film", StandIns::Fault::Silent());
    auto popup = Make(Description("{type: 'video', id: 'film', p: {x: 0, y: 0, w: 1, h: 1, url: '{server}/film'}, "
                                  "l: {x: 0, y: 0, w: 1, h: 1, url: '{server}/film'}}"));
    EXPECT_TRUE(SceneObject::Find("videoPlayer"));
    popup = nullptr;
    // The player is not expected to vanish within the release itself, only in the frames after it.
    Step(2);
    EXPECT_FALSE(SceneObject::Find("videoPlayer"));
}

TEST_F(CampaignPopups, CountDownToZero) {
    // The first timer ends 90 minutes and 2.5 seconds from now. Parts of a second are cut off, so
    // it starts at 01:30:02 and not at 01:30:03, and the half second keeps the check away from the
    // moment when the digit changes.
    const auto end = double(clock.UtcNow().UnixSeconds()) + 2.5;
    const auto popup =
        Make(Description(Format("{{type: 'tmr', id: 'left', format: 'HH::mm::ss', timestamp: {0}, {1}}}, "
                                "{{type: 'tmr', id: 'over', format: 'd HH', timestamp: 5, {1}}}",
                                end + 90 * 60, font)));
    popup->Open(false);
    const Label &left = *Find("portrait/tmr-left")->GetComponent<Label>();
    EXPECT_EQ(left.Text(), "01:30:02");
    Step(70);
    EXPECT_EQ(left.Text(), "01:30:01");
    // This timer ended long ago. Its hours are 00, but the day in this format reads 1 even then.
    EXPECT_EQ(Find("portrait/tmr-over")->GetComponent<Label>()->Text(), "1 00");
    // Each round is 1500 frames of 60 milliseconds, or 90 seconds, so 100 rounds make 9000
    // seconds. That is well past the 5400 or so that are left, and the label must stop at zero
    // instead of going below it.
    for (int minute = 0; minute < 100; ++minute)
        Step(60 * 25, TimeSpan::FromMilliseconds(60));
    EXPECT_EQ(left.Text(), "00:00:00");

    // Fractions of a second must survive the conversion in both directions.
    EXPECT_EQ(ui::Helper::UnixTimestampToDateTime(1.5).Millisecond(), 500);
    EXPECT_DOUBLE_EQ(ui::Helper::DateTimeToUnixTimestamp(ui::Helper::UnixTimestampToDateTime(1.5), true), 1.5);
}

TEST_F(CampaignPopups, FitIntoWhatTheyAreAttachedTo) {
    SceneObject *screen = SceneObject::New<RectTransform>("Screen");
    screen->AddComponent<Canvas>();
    SceneObject *place = SceneObject::New<RectTransform>("Place", screen->GetTransform());
    RequireRect(*place).SetSizeDelta({300, 80});
    const auto popup = Make(Description("{type: 'img', id: 'card'}"));
    // Attached before it opens, the popup takes the place as its parent and fills its 300 by 80.
    popup->AttachTo(*place, {.autoDetectScaleOrientation = false});
    popup->Open(false);
    // Once the popup is open, attaching it elsewhere has no effect, and the view is still found
    // under the first place.
    popup->AttachTo(*screen, {});
    Step();
    const Transform *view = place->GetTransform()->Find("CRMCanvas-test");
    ASSERT_TRUE(view);
    EXPECT_EQ(dynamic_cast<const RectTransform *>(view)->Size(), Vector2(300, 80));
    // The scale follows the width: 300 of 600 is 0.5. The height, 80 of 800, would have given 0.1.
    EXPECT_EQ(view->Find("Content/portrait")->LocalScale(), Vector3::One * 0.5f);
}

// Each fault ends in an error for the action, and leaves nothing on the screen.
TEST_F(CampaignPopups, FaultsInTheDescriptionAreErrors) {
    // Without a single orientation the popup cannot even be made, so this fault is thrown and does
    // not arrive as a load error.
    EXPECT_THROW(Make(Tree("{assets: []}")), APIError);
    // The file really exists, so the elements that point to it must fail because of how their
    // address is written and not because nothing is there.
    WriteFile(Folders::PersistentData() / "secret.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\"/>");
    const std::string secret = "file://" + (Folders::PersistentData() / "secret.svg").string();
    const std::pair<std::string, const char *> faults[] = {
        {"{type: 'map', id: 'a'}", "Type: map is an invalid type!"},
        {"{type: 'img', id: 'hero', p: null, l: null}", "Missing CRM Assets orientation definition. "
                                                        "Type: img - Id: hero"},
        {"{type: 'txt', id: 'a', color: '#fff', font: {size: 5, url: 'fonts/../../a'}, text: ''}",
         "Couldn't find fonts/../../a font file!"},
        {"{type: 'img', id: 'a', p: {x: 0, y: 0, w: 1, h: 1, url: '{server}/b.svg'}}", "Error downloading texture .*"},
        {"{type: 'img', id: 'a', p: {x: 0, y: 0, w: 1, h: 1, url: '" + Replace(secret, ":", "::") + "'}}",
         "Error downloading texture .*"},
        {"{type: 'video', id: 'a', p: {x: 0, y: 0, w: 1, h: 1, url: '" + Replace(secret, "file:", "FILE::") +
             "'}, l: {x: 0, y: 0, w: 1, h: 1, url: '" + Replace(secret, "file:", "FILE::") + "'}}",
         "There is no downloaded file .*"},
    };
    for (const auto &[element, message] : faults) {
        Make(Description(element));
        // The message has to be the only entry, so a popup that fails to load is never reported as
        // ready. The pattern must match the whole message, hence the ".*" where an address
        // follows.
        EXPECT_THAT(Heard(), ElementsAre(testing::MatchesRegex(message))) << element;
    }

    // These faults go unnoticed while loading and come out only when the popup is opened.
    for (const char *more :
         {", bg: {color: '#12'}", ", bg: {color: '#000000', alpha: 256}", ", intro: {speed: 1, direction: 'in'}",
          ", p: {w: 1, h: 1}", ", p: {w: 1, h: 1, refRes: {w: 0, h: 1}}",
          ", p: {w: 1, h: 1, refRes: {w: 1, h: 1}, position: {anchor: 'x'}}"}) {
        Dictionary description = Description("{type: 'img', id: 'card'}");
        // The leading "a: 0" is there only because the fragments begin with a comma. Setting a key
        // replaces its whole value, so a "p" given here loses the size and resolution it had.
        for (const auto &[key, value] : Tree("{a: 0" + std::string(more) + "}"))
            description.Set(key, value);
        const auto popup = Make(description);
        EXPECT_THAT(Heard(), ElementsAre("ready"));
        EXPECT_ANY_THROW(popup->Open(false)) << more;
        Step();
        // The popup object is still alive at this point, so the failed Open itself must have
        // cleared the screen, not the destructor.
        EXPECT_FALSE(SceneObject::Find("CRMCanvas-test")) << more;
    }
}

}
