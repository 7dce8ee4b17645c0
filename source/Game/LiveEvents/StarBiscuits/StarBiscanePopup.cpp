/*
 * Shows the star quest as a row of little boxes and one large box whose places fill with stars.
 * Initialize finds the boxes, chooses the current one, seeds the random places and draws
 * everything. OnShowComplete then starts RunAnimation, which flies in the stars of the current
 * level and changes the box when it is full. These steps share currentBox and isFilled: a place is
 * marked in isFilled first and drawn by ShowPlace later. Places and stars lie in flat lists, one
 * layout after the other, so an index is the position within a layout plus the layout's number
 * times its size.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/LiveEvents/StarBiscuits/StarBiscaneQuestModels.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/UI/PlainPopupConfigs.h"
#include "Game/UI/Text/LabelTranslators.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

using StarBiscanePopupConfig = PlainEventPopupConfig<CanvasViewType::STAR_BISCANE>;

// Shows a black square if the sprite can't be loaded.
static void ShowPicture(const Ref<Image> &image, const WeakReference &picture) {
    // The image keeps its old picture until the load hands over a result. White undoes the black
    // of an earlier failure, as the same images are drawn again and again.
    Services::Asset()->Load<Sprite>(picture)->WithValue({image.Get(), [image](const Ref<Sprite> &sprite) {
                                                             image->SetSprite(sprite.Get());
                                                             image->SetColor(sprite ? Color::White : Color::Black);
                                                         }});
}

// One box in the row of all boxes. Shows whether the box is full, and its reward.
class StarBiscanesLittleBoxBinder final : public AbstractBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    void SetIsFull(bool value) {
        boxImage->SetSprite((value ? fullBoxSprite : notFullBoxSprite).Get());
        checkMark->SetEnabled(value);
    }
    const Ref<Image> &RewardIcon() const { return rewardIcon; }

    static void Describe(TypeDescription<StarBiscanesLittleBoxBinder> type) {
        using Self = StarBiscanesLittleBoxBinder;
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::boxImage, &Self::rewardIcon, &Self::checkMark, &Self::fullBoxSprite,
                    &Self::notFullBoxSprite>();
    }

private:
    Ref<Image> boxImage;
    Ref<Image> rewardIcon;
    Ref<Image> checkMark;
    Ref<Sprite> fullBoxSprite;
    Ref<Sprite> notFullBoxSprite;
};
DESCRIBED_TYPE(StarBiscanesLittleBoxBinder, "Tarrowby.StarBiscanesLittleBoxBinder")

// The popup with the box that is being filled. After a won level its stars fly in, and a full box makes room for the
// next one. All that the popup shows exists once for each layout.
class StarBiscanePopup final : public BaseAutoRotatingEventPopup<StarBiscanePopupConfig> {
    using Base = BaseAutoRotatingEventPopup<StarBiscanePopupConfig>;
    using Self = StarBiscanePopup;

public:
    static constexpr int32_t NUM_STARS = 3;
    static constexpr int32_t MaxCapacity = StarBiscaneSubQuestModel::MAX_CAPACITY;

    void BindComponents() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<Self> type);

protected:
    void Initialize() override;

private:
    static TypedLogger &Logger() { return Services::GetLogger<StarBiscanePopup>(); }
    bool IsComplete() const { return questModel->State() == QuestModelState::RewardsGranted; }

    // --- Boxes ---
    void FindBoxes();
    // Sets currentBox to the box that is being filled. If the current level has just filled a box, chooses that one
    // instead, unless opensNext is true.
    void ChooseBox(bool opensNext);
    bool HasNewStars() const { return currentBox->PreviousStars() < currentBox->CurrentStars(); }

    // --- Places in the box ---
    void SeedPlaces();
    void MakePlaces();
    void FillBox(bool isNewBox);
    void FillWith(int32_t stars);
    // Gives 0 for an empty isFilled, as if the box were full; FillBox therefore tests for that
    // case first.
    int32_t EmptyPlaces() const { return int32_t(std::ranges::count(isFilled, false)); }
    int32_t FillRandomPlace();
    void ShowPlace(int32_t place);

    void Refresh();
    void PopulateTexts();
    void ShowOnButtons(const std::string &key);
    void UpdateQuestTimer();
    void UpdateCheckMarks();
    void UpdateRewards();
    void CheatAddScore();

    void MakeStars();
    Routine RunAnimation();
    Routine PlaceStars();
    Routine Fly(int32_t star, int32_t place);

    TranslationPair mainPair;
    TranslationPair bannerPair;
    std::vector<Ref<Label>> mainTexts;
    std::vector<Ref<Label>> bannerTexts;
    std::vector<Ref<Label>> timerTexts;
    std::vector<Ref<Label>> buttonTexts;
    // The boxes of the portrait layout, then those of the landscape layout.
    std::vector<Ref<StarBiscanesLittleBoxBinder>> littleBoxes;
    // One for each layout. MakeStars copies it for the flying stars, and its position is where
    // their flights start.
    std::vector<Ref<SceneObject>> tweenTemplates;
    std::vector<Ref<SceneObject>> childContainers;
    std::vector<Ref<Animator>> childAnimators;
    std::vector<Ref<SceneObject>> biscaneBoxs;
    Ref<SceneObject> biscaneContainer;
    Ref<Transform> debugPlusButtonTransform;
    std::string continueString;
    std::string claimString;
    // The pictures of a place in the box: empty, then filled.
    std::vector<WeakReference> biscaneReferences;

    Ref<StarBiscaneQuestModel> questModel;
    // In the order of the quest's ids, leaving out those for which no box is found.
    std::vector<Ref<StarBiscaneSubQuestModel>> boxes;
    Ref<StarBiscaneSubQuestModel> currentBox;
    // Whether each place is filled; the same for both layouts. Empty before the popup has first shown a box.
    std::vector<bool> isFilled;
    std::vector<Ref<Image>> places;
    std::vector<Ref<SceneObject>> stars;
    std::optional<RandomGenerator> random;
    bool isFullBox = false;
};

void StarBiscanePopup::Initialize() {
    questModel = dynamic_cast<StarBiscaneQuestModel *>(Model());
    // The order matters: ChooseBox needs the boxes, SeedPlaces needs currentBox, and Refresh draws
    // random places. Without boxes the method stops, because UpdateCheckMarks and UpdateRewards
    // divide by their number.
    FindBoxes();
    if (boxes.empty())
        return;
    ChooseBox(false);
    SeedPlaces();
    Refresh();
    UpdateRewards();
}

void StarBiscanePopup::Refresh() {
    MakeStars();
    PopulateTexts();
    MakePlaces();
    FillBox(false);
    UpdateCheckMarks();
}

// --- Boxes ---

void StarBiscanePopup::FindBoxes() {
    boxes.clear();
    const ServiceRef<IQuestModelManager> quests;
    if (!questModel || !quests)
        return;
    for (const std::string &id : questModel->SubQuestIds())
        if (auto *box = dynamic_cast<StarBiscaneSubQuestModel *>(quests->GetById(id)))
            boxes.emplace_back(box);
}

// Walks the boxes in order and stays at the last one if none fits, for example when all are done.
// Say only box 1 is PreviouslyCompleted() and only box 2 is InProgress: in a level, false stops at
// box 1 and true goes on to box 2.
void StarBiscanePopup::ChooseBox(bool opensNext) {
    const bool keepsFilled = !opensNext && LevelStateManager::IsInLevel();
    for (const Ref<StarBiscaneSubQuestModel> &box : boxes) {
        if (!box)
            return;
        currentBox = box;
        if (box->State() == QuestModelState::InProgress || (keepsFilled && box->PreviouslyCompleted()))
            return;
    }
}

// --- Places in the box ---

// Seeds the random places, so that they are the same on every device.
void StarBiscanePopup::SeedPlaces() {
    // An existing generator goes on with its sequence, also for the next box, rather than starting
    // again.
    if (random)
        return;
    const std::vector<std::string> ids = questModel->SubQuestIds();
    const auto position = std::ranges::find(ids, currentBox->Id()) - ids.begin();
    // The position gives each box its own seed: an expiresAt of 90,000 and position 2 give 90 + 2
    // = 92. Without expiresAt the seed is the position alone.
    random.emplace(int32_t(questModel->GetVarsData<int64_t>("expiresAt", 0) / 1000 + position));
}

void StarBiscanePopup::MakePlaces() {
    if (!places.empty())
        return;
    // Two pictures are needed because ShowPlace picks index 0 or 1. On an error `places` stays
    // empty, and ShowPlace then draws nothing.
    if (!biscaneContainer || biscaneBoxs.empty() || biscaneReferences.size() < 2)
        return Logger().Error("The box has no {0}.", !biscaneContainer     ? "place to copy"
                                                     : biscaneBoxs.empty() ? "layout"
                                                                           : "pictures");
    for (const Ref<SceneObject> &box : biscaneBoxs)
        for (int32_t place = 0; place < MaxCapacity; ++place) {
            SceneObject &copy = *Instantiate(biscaneContainer.Get(), box->GetTransform());
            copy.SetActive(true);
            copy.GetTransform()->SetLocalScale(Vector3::One);
            places.emplace_back(copy.GetComponent<Image>());
        }
}

// Draws until it hits an empty place, so it would never return from a full box: callers must limit
// their count to the empty places. Needs isFilled at its full size. It only marks the place;
// drawing is up to the caller.
int32_t StarBiscanePopup::FillRandomPlace() {
    for (;;) {
        const int32_t place = random->NextInt(0, MaxCapacity);
        if (!isFilled[size_t(place)]) {
            isFilled[size_t(place)] = true;
            return place;
        }
    }
}

void StarBiscanePopup::FillWith(int32_t count) {
    isFilled.assign(MaxCapacity, false);
    // The limit keeps FillRandomPlace from searching a full box. A count of 0 or less leaves the
    // box empty.
    for (int32_t i = std::min(count, MaxCapacity); i > 0; --i)
        FillRandomPlace();
}

void StarBiscanePopup::FillBox(bool isNewBox) {
    // In a level the box shows its stars from before, so that PlaceStars can fly in the new ones;
    // elsewhere it shows the current number at once.
    const int32_t now =
        LevelStateManager::IsInLevel() ? currentBox->PreviousStarsWithInitial() : currentBox->CurrentStarsWithInitial();
    // A new box starts with its initial stars only, and its new ones fly in afterwards. Once the
    // whole quest is complete, a full box is shown. For a box that isn't new, places whose number
    // is right are kept, so that its stars don't jump about.
    if (isNewBox)
        FillWith(IsComplete() ? MaxCapacity : currentBox->InitialStars());
    // The number of filled places may be out of date: the popup is reused, and may have missed some wins.
    else if (isFilled.empty() || EmptyPlaces() != MaxCapacity - now)
        FillWith(now);
    for (int32_t place = 0; place < MaxCapacity; ++place)
        ShowPlace(place);
}

void StarBiscanePopup::ShowPlace(int32_t place) {
    // Draws the place in each layout: place 4 is at index 4, MaxCapacity + 4 and so on.
    for (size_t i = size_t(place); i < places.size(); i += MaxCapacity)
        ShowPicture(places[i], biscaneReferences[isFilled[size_t(place)] ? 1 : 0]);
}

// --- Texts and prizes ---

void StarBiscanePopup::ShowOnButtons(const std::string &key) {
    for (const Ref<Label> &text : buttonTexts)
        text->SetText(Services::Translation()->Translate(key));
}

void StarBiscanePopup::PopulateTexts() {
    UpdateQuestTimer();
    for (const Ref<Label> &text : mainTexts)
        text->SetText(Services::Translation()->Translate(mainPair.TranslationKey));
    for (const Ref<Label> &text : bannerTexts)
        text->SetText(Services::Translation()->Translate(bannerPair.TranslationKey));
    ShowOnButtons(continueString);
}

void StarBiscanePopup::UpdateQuestTimer() {
    // The ticker calls this even if Initialize found no quest.
    if (!questModel)
        return;
    for (const Ref<Label> &text : timerTexts)
        text->SetText(TimeFormat::MillisecondsToHumanReadable(questModel->TimeLeft(), TimePrecision::Days));
}

void StarBiscanePopup::UpdateCheckMarks() {
    // The little boxes of all layouts share one list, so the remainder finds the quest's box: with
    // 4 boxes, little box 5 shows box 1. This needs as many little boxes in each layout as the
    // quest has boxes.
    for (size_t i = 0; i < littleBoxes.size(); ++i)
        littleBoxes[i]->SetIsFull(IsComplete() || boxes[i % boxes.size()]->State() == QuestModelState::RewardsGranted);
}

void StarBiscanePopup::UpdateRewards() {
    for (size_t i = 0; i < littleBoxes.size(); ++i) {
        const std::vector<RewardInfoData> rewards = boxes[i % boxes.size()]->RewardInfo().Rewards();
        // A single reward shows its own icon; several, or none, show that of the generic prize
        // box.
        const IRewardStrategy *strategy = FindRewardStrategy(
            rewards.size() == 1 ? rewards.front().Type() : std::string(Rewards::GENERIC_PRIZE_BOX_REWARD));
        if (strategy)
            ShowPicture(littleBoxes[i]->RewardIcon(), strategy->GetAsset(RewardAssetKeys::ICON));
    }
}

// --- The stars of a won level ---

void StarBiscanePopup::MakeStars() {
    // Hides stars that were flying when the popup was closed.
    for (const Ref<SceneObject> &star : stars)
        star->SetActive(false);
    if (!stars.empty())
        return;
    if (tweenTemplates.empty())
        return Logger().Error("The tween template is missing.");
    for (size_t i = 0; i < tweenTemplates.size(); ++i)
        for (int32_t star = 0; star < NUM_STARS; ++star) {
            SceneObject &copy = *Instantiate(tweenTemplates[i].Get(), childContainers[i]->GetTransform());
            // The copy hangs under the container, not beside the template, so it has to be put at
            // the template's position.
            copy.GetTransform()->SetPosition(tweenTemplates[i]->GetTransform()->Position());
            copy.SetActive(false);
            stars.emplace_back(&copy);
        }
}

// CheatAddScore calls this too, to play the animation again. The animation needs a currentBox and
// is left out without boxes; the timer runs in either case.
void StarBiscanePopup::OnShowComplete() {
    if (!boxes.empty())
        StartRoutine(RunAnimation());
    SecondTicker::Follow({this, &StarBiscanePopup::UpdateQuestTimer});
    Base::OnShowComplete();
}

void StarBiscanePopup::OnHideComplete() {
    SecondTicker::Leave({this, &StarBiscanePopup::UpdateQuestTimer});
    Base::OnHideComplete();
}

// Makes one pass for each box. If the stars don't fill the box, it ends after PlaceStars;
// otherwise the box is changed, and another pass follows only if the next box has new stars as
// well.
Routine StarBiscanePopup::RunAnimation() {
    // Stars that no longer fit into the box fly into the next one.
    for (bool areNew = LevelStateManager::IsInLevel() && HasNewStars(); areNew;) {
        co_await PlaceStars();
        const bool isComplete = IsComplete();
        if (childAnimators.empty()) {
            Logger().Error("No child animator for star biscanes feature is attached");
            co_return;
        }
        if (!isComplete && !isFullBox)
            co_return;
        for (const Ref<Animator> &animator : childAnimators)
            animator->SetTrigger("ChangeBox");
        co_await WaitForSeconds(2.5f);

        ShowOnButtons(claimString);
        areNew = false;
        if (!isComplete) {
            const StarBiscaneSubQuestModel *const filled = currentBox.Get();
            ChooseBox(true);
            // ChooseBox(true) may end at the same box if no other is in progress. Its stars would
            // still count as new, and without this comparison they would fly in again.
            areNew = currentBox.Get() != filled && HasNewStars();
        }
        SeedPlaces();
        FillBox(true);
        for (const Ref<Animator> &animator : childAnimators)
            animator->SetBool("ShowRulo", isComplete);
        if (isComplete)
            co_await WaitForSeconds(2.5f);
        if (areNew)
            co_await WaitForSeconds(1.25f);
    }
}

Routine StarBiscanePopup::PlaceStars() {
    if (stars.empty())
        co_return;
    const int32_t previous = currentBox->PreviousStars();
    // Decided once, before the first star lands. With 4 earlier stars and 2 empty places the gaps
    // are filled in order, which spares FillRandomPlace its repeated draws in a nearly full box.
    // With 4 stars and 5 empty places, the choice is random.
    const bool inOrder = previous > EmptyPlaces();
    // Flies no more stars than fit: 4 before, 7 now and 2 empty places give min(3, 2) = 2.
    const int32_t count = std::min(currentBox->CurrentStars() - previous, EmptyPlaces());
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->GetTransform()->SetPosition(tweenTemplates[i / NUM_STARS]->GetTransform()->Position());
        stars[i]->SetActive(int32_t(i % NUM_STARS) < count);
    }
    for (int32_t star = 0; star < count; ++star) {
        int32_t place = 0;
        if (inOrder) {
            place = int32_t(std::ranges::find(isFilled, false) - isFilled.begin());
            isFilled[size_t(place)] = true;
        } else {
            place = FillRandomPlace();
        }
        // Waits for the landing, so that the stars fly one by one. If there are more stars than
        // copies, star 3 flies as copy 0 again.
        co_await Fly(star % NUM_STARS, place);
    }
    isFullBox = EmptyPlaces() == 0;
    co_await NextFrame();
}

// Moves the star's copies in all layouts together, so that each layout shows the same state
// whenever it comes into view.
Routine StarBiscanePopup::Fly(int32_t star, int32_t place) {
    constexpr float duration = 0.5f;
    for (size_t i = size_t(star); i < stars.size(); i += NUM_STARS)
        stars[i]->SetActive(true);
    for (float time = 0; time < duration; time += FrameTime::Delta()) {
        const float way = std::min(time / duration, 1.f);
        // Starts and ends slowly: after 0.125 of the 0.5 seconds, `way` is 0.25 and `eased` is
        // 0.0625 * 2.5 = 0.156; halfway, both are 0.5.
        const float eased = way * way * (3 - 2 * way);
        for (size_t i = 0; i < tweenTemplates.size(); ++i) {
            const Vector3 from = tweenTemplates[i]->GetTransform()->Position();
            const Vector3 to = places[size_t(place) + i * MaxCapacity]->GetTransform()->Position();
            stars[size_t(star) + i * NUM_STARS]->GetTransform()->SetPosition(
                {from.x + (to.x - from.x) * eased, from.y + (to.y - from.y) * eased, from.z});
        }
        co_await WaitForSeconds(0.01f);
    }
    // The place has been marked in isFilled since before the flight; only now does its picture
    // change.
    ShowPlace(place);
    for (size_t i = size_t(star); i < stars.size(); i += NUM_STARS) {
        // The star is hidden now, so a separate object plays its burst.
        if (auto *burst = childContainers[i / NUM_STARS]->GetComponentInChildren<ParticleSystem>()) {
            burst->GetTransform()->SetPosition(stars[i]->GetTransform()->Position());
            burst->Play();
        }
        stars[i]->SetActive(false);
    }
    co_await WaitForSeconds(0.01f);
}

// --- For testers ---

void StarBiscanePopup::BindComponents() {
    Base::BindComponents();
    const ServiceRef<IDebugService> debug;
    if (debug && debug->Enabled() && debugPlusButtonTransform)
        debug->CreateDebugButton(*debugPlusButtonTransform, Action(this, &StarBiscanePopup::CheatAddScore), "Add Star");
}

void StarBiscanePopup::CheatAddScore() {
    const ServiceRef<User> user;
    if (boxes.empty() || !user)
        return;
    Stats &stats = *user->GetComponent<Stats>();
    stats.SetStars(stats.Stars() + 1);
    // Redraws first, then plays the animation. Stars fly only in a level; elsewhere FillBox has
    // already drawn the box's current number.
    Refresh();
    OnShowComplete();
}

// Registers the texts, templates and containers that come from outside. The models, places and
// stars are left out, as the code fills them at run time.
void StarBiscanePopup::Describe(TypeDescription<Self> type) {
    type.Base<Base>()
        .Fields<&Self::mainPair, &Self::bannerPair, &Self::mainTexts, &Self::bannerTexts, &Self::timerTexts,
                &Self::buttonTexts, &Self::littleBoxes, &Self::tweenTemplates, &Self::childContainers,
                &Self::childAnimators, &Self::biscaneBoxs, &Self::biscaneContainer, &Self::debugPlusButtonTransform,
                &Self::continueString, &Self::claimString, &Self::biscaneReferences>();
}
DESCRIBED_TYPE(StarBiscanePopup, "Tarrowby.StarBiscanePopup")

// Introduces the event.
class StarBiscaneFTUEPopup final : public BasePopup<StarBiscaneFTUEPopupConfig> {
public:
    // Adds no behaviour of its own to BasePopup.
    static void Describe(TypeDescription<StarBiscaneFTUEPopup> type) { type.Base<BasePopup>(); }
};
DESCRIBED_TYPE(StarBiscaneFTUEPopup, "Tarrowby.StarBiscaneFTUEPopup")

}
