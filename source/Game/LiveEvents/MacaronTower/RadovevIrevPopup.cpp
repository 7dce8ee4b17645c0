/*
 * Shows the progress of the macaron tower and plays the flight of newly collected pieces.
 * Initialize takes the new counts from the model and parks the flying piece at its home position.
 * Once the popup is fully shown, OnShowComplete starts a routine that goes through the goals and
 * flies the piece once for each new item of that colour. A single piece is reused for all flights,
 * so they run strictly one after another and each ends with the piece back at its start.
 */
#include "Game/EventKit/Popups/CollectionProgressPopup.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/MacaronTower/RadovevIrevQuestModels.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"
#include "Game/UI/Text/LabelTranslators.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

using RadovevIrevPopupConfig = PlainEventPopupConfig<CanvasViewType::MACARON_TOWER>;

// The popup of the macaron tower. The pieces gathered since the last visit fly one after another to the plate of their
// colour.
class RadovevIrevPopup final : public CollectionProgressPopup<RadovevIrevPopupConfig> {
    using Self = RadovevIrevPopup;

public:
    struct TweenTemplate {
        Ref<Transform> transform;
        Ref<Image> blockSprite;
        Ref<Image> bowSprite;
        Ref<ParticleSystem> sys;

        // Goes through the transform without a check, so callers have to make sure that it is set.
        void Enable(bool on) const { transform->Host()->SetActive(on); }
        static void Describe(TypeDescription<TweenTemplate> type) {
            type.Fields<&TweenTemplate::transform, &TweenTemplate::blockSprite, &TweenTemplate::bowSprite,
                        &TweenTemplate::sys>();
        }
    };
    struct Goal {
        Ref<Transform> transform;
        // The key under which TweenBlocks looks up the new pieces. It must equal a name in the
        // model's trackedVariants, or the goal is skipped.
        std::string blockVariant;
        static void Describe(TypeDescription<Goal> type) { type.Fields<&Goal::transform, &Goal::blockVariant>(); }
    };

    void OnShowComplete() override {
        StartRoutine(RunGoalAnimation());
        BasePopup::OnShowComplete();
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<BasePopup>()
            .Fields<&Self::descriptionPair, &Self::goals, &Self::tweener, &Self::tweenSpeed, &Self::tweenDelay,
                    &Self::blockName, &Self::tower>();
    }

protected:
    void Initialize() override {
        // Must be read before Initialize of the base class, which marks all pieces as seen.
        if (const auto *tower = dynamic_cast<RadovevIrevQuestModel *>(Model()))
            collected = tower->CollectedVariants();
        BasePopup::Initialize();
        if (!tweener.transform)
            return;
        // Stored only at the first showing. Later the piece may be elsewhere, if the popup was closed while it was
        // flying.
        if (!tweenerHome)
            tweenerHome = tweener.transform->LocalPosition();
        tweener.transform->SetLocalPosition(*tweenerHome);
        tweener.Enable(false);
    }
    void PopulateTexts() override {
        BasePopup::PopulateTexts();
        if (descriptionPair.LabelText)
            descriptionPair.LabelText->SetText(Services::Translation()->Translate(descriptionPair.TranslationKey));
    }
    float GetSubQuestMeterOffset(const IQuestForPieces &, int32_t, int32_t totalAmountSofar,
                                 int32_t totalAmount) const override {
        // The place on the bar follows from the amounts alone. The quest and its index play no
        // part.
        return OffsetByAmount(totalAmountSofar, totalAmount);
    }

    // The tower grows with the bar.
    void UpdateProgressBarAndPointer(float progress) override {
        BasePopup::UpdateProgressBarAndPointer(progress);
        if (tower)
            tower->SetFillAmount(progress);
    }

private:
    Routine RunGoalAnimation();
    Routine TweenBlocks();
    Routine SmoothTweening(Vector3 goal);
    static void ShowBlock(const Ref<Image> &image, const std::string &block, const std::string &variant);

    TranslationPair descriptionPair;
    std::vector<Goal> goals;
    TweenTemplate tweener;
    std::optional<Vector3> tweenerHome;
    // The speed of the flying piece in units per second, and the pause between two steps of its flight in seconds.
    float tweenSpeed = 0;
    float tweenDelay = 0;
    // The name of the block whose picture `tweener.blockSprite` shows.
    std::string blockName = "Block";
    Ref<Image> tower;

    // Taken in Initialize and read later by TweenBlocks, when the model itself no longer tells
    // which pieces are new.
    RadovevIrevQuestModel::VariantCounts collected;
};

Routine RadovevIrevPopup::RunGoalAnimation() {
    TypedLogger &log = Services::GetLogger<RadovevIrevPopup>();
    // The two problems are tested separately before leaving, so that a popup lacking both the
    // piece and the goals reports both at once.
    if (!tweener.transform)
        log.Error("No tweener templates for Maca Mama");
    if (goals.empty())
        log.Error("No goal templates for tweening effect of Maca Mama");
    if (!tweener.transform || goals.empty())
        co_return;
    co_await TweenBlocks();
    // Hidden only after the last flight. Between flights the piece stays visible and jumps back to
    // its start.
    tweener.Enable(false);
}

void RadovevIrevPopup::ShowBlock(const Ref<Image> &image, const std::string &block, const std::string &variant) {
    const ServiceRef<ILevelDataPayload> level;
    if (image && level)
        BlockSpriteUtility::GetSpriteByBlock(level->DefaultBoardDefinition(), block, variant,
                                             {image.Get(), [image](Sprite *sprite) {
                                                  // If no sprite is found, the image keeps the one it
                                                  // has.
                                                  if (sprite)
                                                      image->SetSprite(sprite);
                                              }});
}

Routine RadovevIrevPopup::TweenBlocks() {
    const auto *pieces = dynamic_cast<const IQuestForPieces *>(Model());
    const std::string piece = pieces ? pieces->ObjectType() : "";
    for (const Goal &goal : goals) {
        const auto found = collected.find(goal.blockVariant);
        // A goal whose colour isn't counted costs one frame and is passed over.
        if (found == collected.end()) {
            co_await NextFrame();
            continue;
        }
        ShowBlock(tweener.bowSprite, piece, goal.blockVariant);
        ShowBlock(tweener.blockSprite, blockName, goal.blockVariant);
        // A count of 3 gives three flights in a row, each awaited before the next begins. A count
        // of 0 or less gives none, and the piece isn't switched on.
        for (int64_t i = 0; i < found->second; ++i) {
            tweener.Enable(true);
            // The goal's local position is compared with that of the piece, so both need parents
            // with the same coordinates.
            co_await SmoothTweening(goal.transform->LocalPosition());
        }
    }
    co_await NextFrame();
}

Routine RadovevIrevPopup::SmoothTweening(Vector3 goal) {
    const Vector3 from = tweener.transform->LocalPosition();
    // 300 units at a speed of 600 take 0.5 seconds. A speed of 0 or less would mean a division by
    // zero or a negative time, so it gives 0, and the loop below is skipped along with the
    // particles.
    const float total = tweenSpeed > 0 ? (goal - from).Magnitude() / tweenSpeed : 0;
    for (float time = 0; time < total;) {
        time += FrameTime::Delta();
        // The last step usually overshoots. At 0.52 of 0.5 seconds the ratio is 1.04, and the cap
        // at 1 makes the piece land exactly on the goal.
        tweener.transform->SetLocalPosition(from + (goal - from) * std::min(time / total, 1.f));
        // True only in the last step, as the loop ends after it, so the particles play once per
        // flight, at the landing.
        if (time >= total && tweener.sys)
            tweener.sys->Play();
        co_await WaitForSeconds(tweenDelay);
    }
    // The next flight reads its start from here. Left at the goal, the piece would have no
    // distance to cover on a second flight to the same plate.
    tweener.transform->SetLocalPosition(from);
    co_await NextFrame();
}

DESCRIBED_TYPE(RadovevIrevPopup, "Tarrowby.RadovevIrevPopup")

}
