/*
 * Builds debug menu pages for the player's profile. The avatar and frame pages share PictureTool,
 * which reaches the matching service and UserIcon through the member pointers in Avatars and
 * Frames, and gives a picture its preview, unlock and assign buttons. PlayerIconWidget times many
 * downloads of one picture by counting the answers down to zero. The other pages show the welcome
 * flow's settings, edit what is stored about it for the player, and dispatch the event for an
 * edited profile.
 */
#include "Engine/Utilities/DateTimeUtil.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/Profile/PlayerIconServices.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/UI/Pictures/RuntimeTextureAtlas.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

// Tools for the player's picture, its frame, and what else his profile shows.
namespace Tarrowby {

using namespace Norvex;

namespace {

// Lets PictureTool work with avatars. Frames does the same for picture frames.
struct Avatars {
    using Service = PlayerAvatarService;
    // Of these member pointers, the first four are called on the service, and Purchased and
    // Selected on UserIcon. Frames has to offer the same names, because PictureTool uses them
    // without knowing which of the two it was given.
    static constexpr auto All = &Service::AvatarDefinitions;
    static constexpr auto IsValidSelection = &Service::IsValidAvatarSelection;
    static constexpr auto Unlock = &Service::UnlockAvatar;
    static constexpr auto Select = &Service::SelectAvatar;
    static constexpr auto Purchased = &UserIcon::PurchasedAvatars;
    static constexpr auto Selected = &UserIcon::SelectedAvatar;
};
struct Frames {
    using Service = PlayerFrameService;
    static constexpr auto All = &Service::FrameDefinitions;
    static constexpr auto IsValidSelection = &Service::IsValidFrameSelection;
    static constexpr auto Unlock = &Service::UnlockFrame;
    static constexpr auto Select = &Service::SelectFrame;
    static constexpr auto Purchased = &UserIcon::PurchasedFrames;
    static constexpr auto Selected = &UserIcon::SelectedFrame;
};

// Definition is derived from the element type of the list that All returns. The expression with
// [0] stands inside decltype and is not evaluated, so it needs neither a service nor a filled
// list.
template <typename Pictures>
struct PictureTool {
    using Service = typename Pictures::Service;
    using Definition = std::decay_t<decltype((std::declval<Service>().*Pictures::All)()[0])>;

    static UserIcon &Icon() { return *ServiceRef<User>()->GetComponent<UserIcon>(); }
    // A picture that is unlocked by default counts as unlocked even with no entry among the
    // purchased ones.
    static bool IsUnlocked(const Definition &picture) {
        return picture.UnlockedByDefault || (Icon().*Pictures::Purchased)().Has(picture.Id);
    }
    static bool IsAssigned(const Definition &picture) { return (Icon().*Pictures::Selected)() == picture.Id; }

    // Unlocking goes through the service, while locking takes the id straight out of the purchased
    // ones. ApplyChanges follows in both cases.
    static void ToggleUnlockItem(Service &service, const Definition &picture) {
        if (IsUnlocked(picture)) {
            (Icon().*Pictures::Purchased)().Remove(picture.Id);
            // A locked picture must not stay selected, so the selection is reset to the empty id,
            // which stands for no picture of this kind.
            if (IsAssigned(picture))
                (service.*Pictures::Select)("");
        } else {
            (service.*Pictures::Unlock)(picture.Id);
        }
        ServiceRef<User>()->ApplyChanges();
    }
    static void ToggleAssignItem(Service &service, const Definition &picture) {
        (service.*Pictures::Select)(IsAssigned(picture) ? "" : picture.Id);
    }

    // Adds a preview, and returns the function that loads a picture into it. Only the picture that was asked for last
    // is shown.
    static std::function<void(const Service &service, const std::string &id)> AddPreview(const DebugForm &page) {
        const DebugForm line = page.Row();
        const DebugRow holder = line.Picture({.name = "imageHolder"});
        const DebugRow caption = line.Text("Preview", {.name = "imageCaption"});
        // The counter is shared because this function is copied into the button of each row, and
        // the copies must count together. If A is asked for as load 1 and B as load 2, a late A
        // finds 1 against 2 and is dropped, while B matches and is shown.
        return [=, loads = std::make_shared<int>(0)](const Service &service, const std::string &id) {
            const int load = ++*loads;
            caption.Show("Loading...");
            const auto sprite =
                ServiceRef<ISpriteService>()->TryLoadSprite(service.GetSpriteReference(id, false), false);
            if (!sprite)
                return;
            sprite->WithValue([=](const Ref<Sprite> &loaded) {
                // Compares the number this request was given with the newest one. The lambda
                // copies the pointer, not the count, so it sees requests made after its own.
                if (load != *loads)
                    return;
                holder.Show(loaded);
                caption.Show(id);
            });
        };
    }

    static void SetWidth(const DebugRow &button, float width) {
        button.Object()->GetOrAddComponent<LayoutElement>()->SetLength(RectTransform::Axis::Horizontal,
                                                                       {width, width, 0});
    }

    static void AddTo(const DebugForm &page) {
        const auto loadPreview = AddPreview(page);
        const auto service = page.First<Service>();
        // Without the service there is nothing to list, and the page keeps just the preview line.
        if (!service.Get())
            return;
        for (const Definition &picture : (service.Get()->*Pictures::All)()) {
            // The empty id means "nothing selected" to Select, so it can't be offered as a picture
            // of its own.
            if (picture.Id.empty())
                continue;
            const auto line = service.Row();
            line.Text(picture.Id + (picture.UnlockedByDefault ? " (DefaultUnlock)" : "") +
                      (picture.Enabled ? "" : " (Disabled)"));
            // Capturing by value copies the definition itself, although picture is a reference.
            // The buttons outlive this loop and may not depend on the list it walks.
            const DebugRow preview =
                line.Button("Preview", [=](const Service &pictures) { loadPreview(pictures, picture.Id); },
                            {.name = "Preview " + picture.Id});
            // These names identify the two buttons and also serve as the refresh targets below.
            // They contain the picture's id to keep the rows apart.
            const std::string unlock = "Unlock " + picture.Id, assign = "Assign " + picture.Id;
            // Unlocking or locking changes this button's caption and may change whether the
            // picture can be assigned, hence both buttons are refreshed. Pictures unlocked by
            // default can't be toggled: taking them out of the purchased ones would not lock them.
            const DebugRow unlocking =
                line.Button("", [=](Service &pictures) { ToggleUnlockItem(pictures, picture); },
                            {.name = unlock,
                             .usable = [=] { return !picture.UnlockedByDefault; },
                             .refreshes = {unlock, assign},
                             .caption = [=] { return IsUnlocked(picture) ? "Lock" : "Unlock"; }});
            // Assigning a picture takes the selection from another one, whose caption is in a
            // different row. Refreshing by the names of this row would therefore not be enough.
            const DebugRow assigning =
                line.Button("", [=](Service &pictures) { ToggleAssignItem(pictures, picture); },
                            {.name = assign,
                             .usable = [=] { return (service.Get()->*Pictures::IsValidSelection)(picture.Id); },
                             .then = AfterEdit::Refresh,
                             .caption = [=] { return IsAssigned(picture) ? "UnAssign" : "Assign"; }});
            // Fixed widths, so that the lines are aligned whatever they say.
            SetWidth(preview, 76);
            SetWidth(unlocking, 72);
            SetWidth(assigning, 90);
        }
    }
};

}

MENU_TOOL(PlayerAvatarWidget, "PlayerIcon/Avatar") { PictureTool<Avatars>::AddTo(page); }
MENU_TOOL(PlayerFrameWidget, "PlayerIcon/Frame") { PictureTool<Frames>::AddTo(page); }

// Downloads the player's own picture many times at once. Goes on while the menu is closed.
class PlayerIconWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<PlayerIconWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"PlayerIcon"});
    }

private:
    void RunStressTest(const DebugForm &container);
    void OnPicture(const DebugRow &icon, const FacebookProfileHelper::TextureResponse &response);
    void OnStressTestComplete();

    // Made anew for each run, so the pictures of one run don't fill up the space of the next.
    std::unique_ptr<RuntimeTextureAtlas> atlas;
    int32_t numIcons = 1;
    DebugRow result;
    DebugPart iconContainer;
    // Set by the button just before the rebuild, to tell that rebuild from one that has another
    // cause.
    bool isStarting = false;
    bool runningTest = false;
    // Answers still to come in this run, whether they bring a picture or not.
    int32_t remainingIcons = 0;
    int64_t startTime = 0;
};
DESCRIBED_TYPE(PlayerIconWidget, "Tarrowby.PlayerIconWidget")

void PlayerIconWidget::BindOrGenerateUI(DebugForm &page) {
    page.Text(
        "This stress test will test the performance of our game when downloading and displaying many Facebook "
        "profile pictures. If running this test does not produce excessive slowness or a crash, then the test was "
        "successful. Be aware that you must be signed into Fb to run this test.");
    // The lower bound of 1 matters. The test ends when an answer brings the counter to zero, so
    // with no pictures at all it would stay marked as running, and the button would ignore further
    // presses.
    page.Slider(
        "Num pictures: ", [this] { return numIcons; }, [this](int32_t count) { numIcons = count; },
        {.name = "numIconsSlider", .from = 1, .to = 100, .caption = [this] {
             return Format("Num pictures: {0}", numIcons);
         }});
    // Doesn't start the downloads itself. It sets the flag and rebuilds the container, whose
    // builder then calls RunStressTest with the new form to put the pictures in.
    page.Button("Run Stress Test", [this] {
        if (runningTest)
            return;
        isStarting = true;
        iconContainer.Rebuild();
    });
    result = page.Text("Time taken:", {.name = "result"});
    iconContainer = page.Part(
        [this](const DebugForm &icons) {
            // Reads and resets the flag in one step, so one press gives one run and a later
            // rebuild leaves the container empty.
            if (std::exchange(isStarting, false))
                RunStressTest(icons);
        },
        "iconContainer");
}

void PlayerIconWidget::RunStressTest(const DebugForm &container) {
    const auto *const profiles = FindFeature<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile>();
    const std::string address = profiles && profiles->MyPlayer() ? profiles->MyPlayer()->Picture : "";
    // Returns before runningTest is set, so the button works again once the player has signed in.
    if (address.empty()) {
        container.Text("You need to login to Fb to run this test.");
        return;
    }
    runningTest = true;
    startTime = DateTimeUtil::GetUnixTimeInMilliseconds();
    // Set to the full number before the first request, not raised per request. With 3 pictures it
    // goes 3, 2, 1, 0, and an early answer can't end the test while other requests are still to be
    // made.
    remainingIcons = numIcons;
    atlas = std::make_unique<RuntimeTextureAtlas>(2048, 2048);
    const DebugForm icons = container.Flow();
    // Requests the same address each time, and ties the answer to a picture slot made for it
    // beforehand, so the answers may come in any order.
    for (int32_t i = 0; i < numIcons; ++i)
        FacebookProfileHelper::FetchTextureFromURL(address)->WithValue(
            {this, [this, icon = icons.Picture({.height = 50})](const auto &response) { OnPicture(icon, response); }});
}

// A picture that could not be loaded leaves its place empty.
void PlayerIconWidget::OnPicture(const DebugRow &icon, const FacebookProfileHelper::TextureResponse &response) {
    if (response.Texture)
        icon.Show(atlas->AddTexture(*response.Texture));
    // Failed downloads are counted too. Otherwise a single failure would keep the test from
    // ending.
    if (--remainingIcons == 0)
        OnStressTestComplete();
}

void PlayerIconWidget::OnStressTestComplete() {
    runningTest = false;
    // The time runs from before the atlas was created until the last answer was handled.
    result.Show(Format("Time taken: {0}ms", DateTimeUtil::GetUnixTimeInMilliseconds() - startTime));
}

MENU_TOOL(PlayerProfileFtueWidget, "PlayerProfile/Ftue") {
    using Config = PlayerProfileConfig;
    const auto config = page.Of<Config>(&FindConfig<Config>);
    config.Text("FTUE enabled: {0}", &Config::FtueEnabled);
    config.Text("FTUE minimum level: {0}", &Config::FtueMinLevel);
    config.Text("Popup resurfacing enabled: {0}", &Config::WelcomeResurfaceOnLaunchEnabled);
    config.Text("Popup resurfacing cooldown: {0} days", &Config::WelcomeResurfaceOnLaunchCooldownDays);

    const auto icon = page.First<UserIcon>();
    icon.Switch("Has Seen FTUE", &UserIcon::HasSeenFTUE, [](const UserIcon &user, bool is) {
        user.SetHasSeenFTUE(is);
        ServiceRef<User>()->ApplyChanges();
    });
    icon.Switch("Has Edited Profile", &UserIcon::HasEditedProfile, [](const UserIcon &user, bool is) {
        user.SetHasEditedProfile(is);
        ServiceRef<User>()->ApplyChanges();
    });
    // 24 * 60 * 60 * 1000. Being 64 bits wide, it also makes the product with days below 64 bits
    // wide; 25 days are 2,160,000,000 ms, already too much for 32 bits.
    constexpr int64_t dayInMilliseconds = 86'400'000;
    // Shows a stored time as an age in days, and turns an edited age back into a time. A stored
    // time below 1 counts as never seen and shows -1; entering a negative number stores 0, which
    // reads as -1 again.
    icon.Number(
        "Days Since Welcome Popup Seen",
        [](const UserIcon &user) {
            const int64_t seen = user.WelcomeLastSeenTimestamp();
            // The division drops part days: 216,000,000 ms, or two and a half days, shows 2.
            return seen < 1 ? -1 : int32_t((DateTimeUtil::GetUnixTimeInMilliseconds() - seen) / dayInMilliseconds);
        },
        [](const UserIcon &user, int32_t days) {
            user.SetWelcomeLastSeenTimestamp(
                days < 0 ? 0 : DateTimeUtil::GetUnixTimeInMilliseconds() - days * dayInMilliseconds);
            ServiceRef<User>()->ApplyChanges();
        });
}

MENU_TOOL(PlayerProfileUpdaterWidget, "PlayerProfile/Update") {
    // Changes no profile data. It just dispatches the event, and the update is up to whoever
    // listens for it.
    page.Button("Update backend with current profile info",
                [] { Services::Event()->Dispatch<PlayerProfileDisplayEdited>(); });
}

}
