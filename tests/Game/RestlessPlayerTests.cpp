#include "Game/OnlineGameFixture.h"

#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/PowerEvents.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Player/Inventory.h"
#include "Game/Powers/BlindPowers.h"
#include "MatchGame/Levels/SimplePlayer.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Random.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"
#include "StandIns/Phone/PhoneSheet.h"

#include <cstdlib>

// Players who tap, swipe, go back, turn the screen or leave the app at random, on the map and in levels. Meanwhile
// files are missing and the backend fails, each for a while. The game may log only errors that come from these faults,
// and must be playable at the end. --gtest_output=xml tells what each player has seen.
// For 100,000 inputs, build GameTests with `cmake --preset play -B build/soak -DTESTING=Tests` and run
//
//     RESTLESS_PLAYERS=100 RESTLESS_INPUTS=1000 build/soak/GameTests --gtest_filter='*RestlessPlayer*'

using namespace Tarrowby;

namespace {

int32_t Wanted(const char *variable, int32_t usual) {
    const char *wanted = std::getenv(variable);
    return wanted ? std::atoi(wanted) : usual;
}

// Files of the content that go missing for a while: all below `folder` whose path contains `pathPart`.
struct MissingFiles {
    std::string folder, pathPart;
    // Texts by which the errors from the missing files are recognised.
    std::vector<std::string> errorParts;

    void Remove() const {
        ContentLoader &content = ContentLoader::Current();
        AssetLoader::Archive others;
        for (const auto &entry : std::filesystem::recursive_directory_iterator(content.Root() / folder)) {
            const std::string path = entry.path().lexically_relative(content.Root() / folder).string();
            if (entry.is_regular_file() && !Contains(path, pathPart))
                others[path] = *content.LoadText(folder + "/" + path);
        }
        content.Mount(folder, std::move(others));
    }
    void Restore() const { ContentLoader::Current().Unmount(folder); }
};

// The files that go missing, and the errors that this may cause. A popup that was shown before causes none, as it keeps
// its template.
const MissingFiles missingFiles[] = {
    {"levels", "1.json", {"levels/", "not currently loaded", "Fallback"}},
    {"levels", ".json", {"levels/", "not currently loaded", "Fallback", "still null after applying fallback"}},
    {"map/islands", "layout", {"has no map layout"}},
    {"map/islands", "/island.", {"has no picture"}},
    {"cards", "PreLevel.json", {"cards/PreLevel", "value is null: 106"}},
    {"cards", "WinLevel.json", {"cards/WinLevel", "value is null: 103"}},
    {"cards", "LoseLevel.json", {"cards/LoseLevel", "value is null: 104"}},
    {"out-of-moves", "OutOfMoves.json", {"out-of-moves/OutOfMoves", "value is null: 139"}},
    {"out-of-moves", "QuitLevel.json", {"out-of-moves/QuitLevel", "value is null: 141"}},
    {"lives", "NoHearts.json", {"lives/NoHearts", "value is null: 1008"}},
};

// Lets the game find no browser for the links that the player taps.
struct WithoutPrograms {
    WithoutPrograms() { setenv("PATH", "/nowhere", true); }
    ~WithoutPrograms() { setenv("PATH", path.c_str(), true); }
    const std::string path = std::getenv("PATH") ? std::getenv("PATH") : "";
};

struct RestlessPlayerTest : WithoutPrograms, WithBackend, GameTest, testing::WithParamInterface<int32_t> {
    // Makes one input.
    void Act() {
        const int chance = random.NextInt(0, 20);
        if (chance == 0)
            Screen::SetSize(random.NextInt(0, 2) ? Vector2Int(1920, 1080) : Vector2Int(1080, 1920));
        else if (chance == 1)
            GoBack();
        else if (chance == 2)
            LeaveTheApp();
        else if (chance < 12)
            Swipe(AnyPoint(), {});
        else if (chance < 17 && Flow().IsInState("Play Game") && State() == MatchGame::InputState::SWAP)
            random.NextInt(0, 4) ? MakeAGoodMove() : TapThePet();
        else
            Swipe(AnyPoint(), Directions[random.NextInt(0, 4)] * 150);
        // Waits for what happens, mostly only a moment.
        Watch(random.NextInt(0, 4) ? random.NextInt(1, 20) : 120);
    }
    void ChangeFaults() {
        using StandIns::Fault;
        EndFaults();
        if (random.NextInt(0, 3) != 0) {
            missing = &missingFiles[random.NextInt(0, std::size(missingFiles))];
            missing->Remove();
            toldOf.insert(missing->errorParts.begin(), missing->errorParts.end());
        }
        isBackendFailing = random.NextInt(0, 2) != 0;
        if (isBackendFailing) {
            const Fault faults[] = {Fault::Silent(), Fault::Status(503), Fault::Lost()};
            backend.AddFault("", faults[random.NextInt(0, std::size(faults))], TestBackend::Always);
            // The errors by which the clients of social services and of live events report a failed request.
            toldOf.insert({".LogFailure:", "GemServiceWrapper.Error:"});
        }
    }
    void EndFaults() {
        if (missing)
            std::exchange(missing, nullptr)->Restore();
        if (isBackendFailing && !backend.Requests().empty())
            seen.insert("failed request");
        backend.ForgetRequests();
        backend.ClearFaults();
    }
    // Returns the errors that the test hasn't provoked by missing files or a failing backend. An error that it has
    // provoked may come late, when the files and the backend are back.
    std::vector<std::string> UnexpectedErrors() {
        std::vector<std::string> errors = TakeErrors();
        std::erase_if(errors, [&](const std::string &error) {
            const std::string line = error.substr(0, error.find('\n'));
            const auto part = std::ranges::find_if(toldOf, [&](const auto &text) { return Contains(line, text); });
            if (part != toldOf.end())
                seen.insert("error " + *part);
            return part != toldOf.end();
        });
        return errors;
    }
    bool CanPlayOn() {
        const Norvex::AbstractPopup *popup = Norvex::ServiceRef<Norvex::IPopupService>()->CurrentPopup();
        if (popup || !Levels().GetBoardController())
            return std::ranges::any_of(Buttons(), [&](const Button *button) {
                return !popup || button->GetTransform()->IsChildOf(popup->GetTransform());
            });
        return State() != MatchGame::InputState::DISABLED && State() != MatchGame::InputState::RESOLVING;
    }
    // Closes the phone's own dialogs, which lie over the game until they are answered.
    static void AnswerThePhone() {
        while (std::ranges::any_of(std::array{"Cancel", "Back", "Close"}, &StandIns::PhoneSheet::Choose)) {
        }
    }
    // Closes whatever is open, until the map is at rest.
    void ReturnToTheMap() {
        const Norvex::ServiceRef<Norvex::IPopupService> popups;
        for (int second = 0; second < 60 && (popups->Showing() || !Flow().IsInState("Wait for Input")); ++second) {
            AnswerThePhone();
            if (Norvex::AbstractPopup *popup = popups->CurrentPopup())
                Flow().IsInState("Quit Level Popup") ? popup->Affirmative() : popup->Close();
            else if (Flow().IsInState("Play Game"))
                Flow().QuitLevel();
            else if (Flow().IsInState("Social Panel"))
                GoBack();
            Step(60);
        }
        StepToMap();
        // Waits until the last popup's overlay has faded.
        Step(60);
    }
    // Gives the player a pet that comes along into every level. It is soon charged, so that it often waits for a tap,
    // or for its target.
    void GivePet() {
        static constexpr std::array pets{"fox", "owl", "hedgehog", "frog", "cat"};
        const char *pet = pets[GetParam() % pets.size()];
        auto &config = *Norvex::Services::Config()->Get<PetsConfig>();
        config.Available[pet] = true;
        config.UnlockLevel[pet] = 1;
        for (const auto &module : FindPetSupply(pet).powerDefinition->modules) {
            if (auto *charging = dynamic_cast<BoardPowers::ChargingModuleDefinition *>(module.Get()))
                charging->count = 2;
        }
        Norvex::Services::Event()->AddEventHandler<BoardPowers::PowerActivatedEvent>([this] { seen.insert("pet"); });
        Norvex::Services::Event()->AddEventHandler<BoardPowers::PowerFinishedEvent>([this] { seen.insert("act"); });
    }
    void SetHearts(int32_t count) { Player().GetComponent<Inventory>()->GetCurrency("Hearts")->SetQuantity(count); }

    // What the player has met: states of the flow, pages of the map, and failures.
    std::set<std::string> seen;

private:
    static constexpr std::array<Vector2, 4> Directions{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};

    void Watch(int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            Step();
            seen.emplace(Flow().StateAnimator().CurrentState().name);
        }
        seen.insert("page " + ToText(IslandPagination::Find()->Current()));
    }
    // Plays a good move. Sometimes wins the level at once instead, or first lowers the moves or the goals to 1, so that
    // more levels come to an end.
    void MakeAGoodMove() {
        const int chance = random.NextInt(0, 16);
        if (chance == 0)
            return Norvex::Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
        if (chance < 3)
            Moves().SetValue(1);
        if (auto *goals = Board().GetSimulator().GetBlockGoalSet(); goals && chance > 12)
            for (MatchGame::BlockGoal &goal : goals->Goals())
                goal.count = std::min(goal.count, 1);
        if (const auto move = adviser.ChooseMove(Board().GetSimulator()))
            Swipe(PlaceOf((*move)[0]), PlaceOf((*move)[1]) - PlaceOf((*move)[0]));
    }
    void TapThePet() {
        for (const Button *button : Buttons()) {
            if (button->GetTransform()->Parent()->Name() == "PetContainer")
                return Swipe(PlaceOf(*button), {});
        }
    }
    void GoBack() {
        for (const bool isDown : {true, false}) {
            Hostside::Input::PostKey(KeyCode::Escape, isDown);
            Step();
        }
    }
    void LeaveTheApp() {
        Stage::Current().SetPaused(true);
        Step(2);
        Stage::Current().SetPaused(false);
    }
    void Swipe(const Vector2 &from, const Vector2 &way) {
        Hostside::Input::PostTouch(TouchPhase::Began, from);
        Step();
        if (way != Vector2()) {
            Hostside::Input::PostTouch(TouchPhase::Moved, from + way);
            Step();
        }
        Hostside::Input::PostTouch(TouchPhase::Ended, from + way);
        Step();
    }
    // Returns a random point, often one on a button.
    Vector2 AnyPoint() {
        const std::vector<Button *> buttons = Buttons();
        if (!buttons.empty() && random.NextInt(0, 3) == 0)
            return PlaceOf(*buttons[random.NextInt(0, buttons.size())]);
        return {random.NextFloat() * Screen::Size().x, random.NextFloat() * Screen::Size().y};
    }
    // The buttons that a finger can reach.
    static std::vector<Button *> Buttons() {
        std::vector<Button *> buttons = Stage::Current().FindComponents<Button>();
        std::erase_if(buttons, [](const Button *button) {
            const std::vector<RaycastHit> hits = EventSystem::Current()->RaycastAll(PlaceOf(*button));
            return !button->IsActiveAndEnabled() || !button->IsInteractable() || hits.empty() ||
                   hits.front().object->GetComponentInParent<Button>() != button;
        });
        return buttons;
    }
    static Vector2 PlaceOf(const Button &button) {
        const auto corners = static_cast<const RectTransform *>(button.GetTransform())->WorldCorners();
        const Vector3 middle = (corners[0] + corners[2]) / 2;
        const Camera *camera = Canvas::Of(button)->WorldCamera();
        return camera ? camera->WorldToScreenPoint(middle).XY() : middle.XY();
    }
    Vector2 PlaceOf(const Vector2Int &cell) {
        return Norvex::ICameraService::Main()->WorldToScreenPoint(Board().View().GetWorldPosition({cell, 0})).XY();
    }

    RandomGenerator random{GetParam()};
    MatchGame::SimplePlayer adviser{MatchGame::SimplePlayer::Greedy, GetParam()};
    const MissingFiles *missing = nullptr;
    bool isBackendFailing = false;
    // Parts of the errors that are always expected. A player who asks for help has his state logged. Some payments
    // fail, such as while an earlier one for the same product is pending. A friend's picture may be missing, too.
    std::set<std::string> toldOf{"SupportComponent.LogStateSnapshot", "AppChargeService.ReportPayment",
                                 "PurchaseFailureReason: ExistingPurchasePending", "HTTP/1.1 503 Service Unavailable",
                                 "Server returned nothing"};
};

TEST_P(RestlessPlayerTest, IsNeverStuck) {
    Player().SetUnlockedLevel(GetParam() * 5 % 29 + 1);
    SetHearts(GetParam() % 5 + 1);
    // Switches off the popups that come by themselves, which the backend's configuration has brought back.
    Norvex::Services::Config()->Get<PopupSequenceConfig>()->FromObject(
        Dictionary{{"MapIdle", Dictionary{{"limitPerExecution", true}}}});
    Norvex::Services::Config()->Get<DailyRewardConfig>()->Enabled = false;
    GivePet();
    ReloadMap();
    for (int input = 0; input < Wanted("RESTLESS_INPUTS", 100); ++input) {
        if (input % 30 == 0)
            ChangeFaults();
        Act();
        EXPECT_THAT(UnexpectedErrors(), testing::IsEmpty()) << "At input " << input;
    }
    EndFaults();
    for (int frame = 0; frame < 1800 && !CanPlayOn(); ++frame) {
        AnswerThePhone();
        Step();
    }
    EXPECT_TRUE(CanPlayOn()) << Flow().StateAnimator().CurrentState().name << ", input state " << State();

    ReturnToTheMap();
    EXPECT_THAT(Norvex::Services::Blockade()->GetActiveTokenInfo(), testing::IsEmpty());
    EXPECT_THAT(UnexpectedErrors(), testing::IsEmpty());
    RecordProperty("seen", Join(", ", seen));

    SetHearts(1);
    Norvex::ServiceRef<GameController>()->PlayLevel(Player().UnlockedLevel());
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    EXPECT_THAT(UnexpectedErrors(), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(All, RestlessPlayerTest, testing::Range(1, Wanted("RESTLESS_PLAYERS", 4) + 1));

}
