/*
 * Shows one island as a row of a scrolling list, with its picture, its stars and the players who
 * are on it, and opens that island on a tap. Rows are reused: UpdateDynamicScrollObject fills a
 * row from an island's header, and ResetDynamicScrollObject returns it to its defaults. Between
 * the two, islandData holds the header, which the helpers read without a check. The picture
 * arrives later through the loading routine, which has to be stopped before the row changes hands.
 */
#include "Game/Map/Panel/IslandProgressObject.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/Accounts/IGameUser.h"
#include "Game/Airships/IAirshipService.h"
#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "Game/UI/PlainPopupConfigs.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr int32_t starsOfALevel = 3;

// Without a picture for the user, the mugshot keeps the sprite it came with. Called once on each
// new portrait, since every call creates an airship.
void IslandProgressMugshot::Show(const std::string &userId, const std::string &airshipKey) {
    if (Sprite *picture = SocialSpriteUtility::GetSpriteForGameUser(userId))
        mugshot->SetSprite(picture);
    ServiceRef<IAirshipService>()->InstantiateAirship(airshipKey, {}, *airshipAttachmentPoint);
    airshipAttachmentPoint->Host()->SetActive(true);
}

void IslandProgressObject::OnCreated() {
    // This image itself is not drawn; WaitForLoad borrows its sprite for islands without a picture
    // to show.
    cloudImage->SetEnabled(false);
    // Remembered before any row data replaces them, so that a reset can put them back.
    defaultIslandTexture = islandImage->Sprite();
    defaultMugSprite = islandKingImage->Sprite();
}

void IslandProgressObject::UpdateDynamicScrollObject(const ScrollItem &data, int) {
    const auto island = dynamic_cast<const IslandProgressData *>(data.get());
    if (!island)
        return;
    // Set before the calls below, which read the island from this field.
    islandData = island->header;
    const int32_t islandId = islandData->islandID;
    firstIslandPip->SetActive(islandId == 1 && islandData->worldType == WorldType::DEFAULT);
    // A reused row may still show the last island's chef and portraits. The updates below only
    // add, so both are cleared first.
    islandKing->SetActive(false);
    DestroyPortraits();
    // The rainbow run has its own level 1: the records and players of the first island don't belong to it.
    const bool hasRecords = islandData->worldType == WorldType::DEFAULT;
    if (const auto network = Services::Facebook(); hasRecords && network && network->LoggedIn()) {
        UpdateKOTIPicture(islandId);
        UpdateFriendImage(islandId);
        UpdatePlayerImage(islandId);
    }
    // An unfinished load would otherwise put the last island's picture on this row.
    loading.Stop();
    loading = StartRoutine(WaitForLoad());
    islandName->SetText(Services::Translation()->Translate(islandData->islandNameKey));
    ShowStars(hasRecords ? CountStars() : std::nullopt);
}

// A row without data has nothing to undo, so a second reset does nothing. Loading stops first,
// lest it set a picture after the reset, and the image lets go of its sprite before the cache is
// asked to remove it. The header goes last, because it names that sprite.
void IslandProgressObject::ResetDynamicScrollObject() {
    if (!islandData)
        return;
    loading.Stop();
    islandImage->SetSprite(defaultIslandTexture.Get());
    islandKingImage->SetSprite(defaultMugSprite.Get());
    ServiceRef<ISpriteService>()->TryRemoveSpriteFromCache(islandData->smallIslandSprite, false);
    DestroyPortraits();
    islandData.reset();
}

// Returns nothing if a level below the player's unlocked one has no record, since the sum would
// then be too low. With levels 41 to 60 and level 45 unlocked, 41 to 44 need records, while a
// missing one from 45 on counts as 0.
std::optional<int32_t> IslandProgressObject::CountStars() const {
    const ServiceRef<User> user;
    const LevelStars stars(user->StateData());
    const auto [first, last] = LevelUtil::GetEpisodeLevelRange(islandData->islandID);
    int32_t earned = 0;
    for (int32_t level = first; level <= last; ++level) {
        const std::optional<int32_t> ofLevel = stars.Of(level);
        if (!ofLevel && level < user->UnlockedLevel())
            return std::nullopt;
        earned += ofLevel.value_or(0);
    }
    return earned;
}

void IslandProgressObject::ShowStars(const std::optional<int32_t> &earned) const {
    const auto [first, last] = LevelUtil::GetEpisodeLevelRange(islandData->islandID);
    // An island of 20 levels has 60 stars. With 45 earned the row shows "45 of 60" and the
    // standard box; with 60, the completed box and the trophy.
    const int32_t total = (last - first + 1) * starsOfALevel;
    starText->Host()->SetActive(earned.has_value());
    if (earned)
        starText->SetText(Format("{0} of {1}", *earned, total));
    standardStarBox->Host()->SetActive(earned && *earned != total);
    // An empty count equals no total, so an unknown count hides both boxes and the trophy.
    completedStarBox->Host()->SetActive(earned == total);
    completionTrophy->Host()->SetActive(earned == total);
}

// --- Loading the picture ---

Routine IslandProgressObject::WaitForLoad() {
    // Hidden until FadeInSprite turns it on, so that the last sprite doesn't show during the load.
    islandImage->SetEnabled(false);
    // The rainbow run always counts as reached, the default world's islands up to the player's
    // unlocked episode. Other worlds keep the cloud.
    const bool isReached =
        islandData->worldType == WorldType::RAINBOW_RUN ||
        (islandData->worldType == WorldType::DEFAULT && islandData->islandID <= ServiceRef<User>()->UnlockedEpisode());
    Ref<Sprite> picture = cloudImage->Sprite();
    if (isReached) {
        // Waits for a frame, so that a row that is only scrolled past loads nothing.
        co_await NextFrame();
        const auto load = ServiceRef<ISpriteService>()->TryLoadSprite(islandData->smallIslandSprite, true);
        while (load && !load->HasValue())
            co_await NextFrame();
        // If no load was started, or it ended without a sprite, the cloud stays.
        if (load && load->Value())
            picture = load->Value();
    }
    islandImage->SetSprite(picture.Get());
    co_await FadeInSprite(fadeInDurationSeconds);
}

Routine IslandProgressObject::FadeInSprite(double seconds) {
    islandImage->SetEnabled(true);
    Color color = islandImage->Color();
    // Unscaled time keeps the fade going at its own pace when game time is slowed or paused. For a
    // fade of 0.5 seconds, the alpha is 0.2 after 0.1 seconds. A length of 0 skips the loop, and
    // with it the division.
    for (double elapsed = 0; elapsed < seconds; elapsed += FrameTime::UnscaledDelta()) {
        color.a = float(elapsed / seconds);
        islandImage->SetColor(color);
        co_await NextFrame();
    }
    // The loop ends before it sets a full alpha, so the last step is made here.
    color.a = 1;
    islandImage->SetColor(color);
}

// --- The players on the island ---

void IslandProgressObject::UpdateKOTIPicture(int32_t islandId) {
    const ServiceRef<IKingOfTheIslandManager> chefs;
    // There is a chef to show only from the starting episode up to the player's unlocked one; on
    // other islands the picture stays hidden.
    if (!chefs || islandId < chefs->StartingEpisode() || islandId > ServiceRef<User>()->UnlockedEpisode())
        return;
    islandKing->SetActive(true);
    const std::string id = chefs->GetKingOfTheIsland(islandId).user->ID();
    Sprite *picture = SocialSpriteUtility::GetSpriteForGameUser(id);
    islandKingImage->SetSprite(picture ? picture : defaultMugSprite.Get());
    SocialSpriteUtility::OnScreenUserIds().push_back(id);
}

void IslandProgressObject::UpdateFriendImage(int32_t islandId) {
    const ServiceRef<IGameFriends> friends;
    if (!friends)
        return;
    const auto [first, last] = LevelUtil::GetEpisodeLevelRange(islandId);
    for (int32_t level = first; level <= last; ++level) {
        const auto there = friends->UnlockedByLevel(level);
        // One portrait for each level at most: of several friends on a level, only the first is
        // shown.
        if (!there.empty())
            GetPortrait(level).Show(there.front()->ID(), there.front()->AirShipID());
    }
}

void IslandProgressObject::UpdatePlayerImage(int32_t islandId) {
    const ServiceRef<User> user;
    const ServiceRef<IKingOfTheIslandManager> chefs;
    const IGameUser *player = chefs ? chefs->LocalPlayer() : nullptr;
    // The player appears only on the island of the newest unlocked level, and only with a known
    // ID.
    if (islandId == user->UnlockedEpisode() && player && !player->ID().empty())
        GetPortrait(user->UnlockedLevel()).Show(player->ID(), player->AirShipID());
}

IslandProgressMugshot &IslandProgressObject::GetPortrait(int32_t level) {
    // Portraits alternate between the sides. DestroyPortraits resets the flag, so the first one on
    // a row is on the left.
    isLeft = !isLeft;
    IslandProgressMugshot &portrait =
        *Instantiate((isLeft ? progressPortraitLeft : progressPortraitRight).Get(), GetTransform());
    progressPortraits.emplace_back(&portrait);

    const auto [first, last] = LevelUtil::GetEpisodeLevelRange(islandData->islandID);
    // The two prefabs also mark the range of heights: the right one stands at the bottom, the left
    // one at the top.
    const float minMugshotY = progressPortraitRight->GetTransform()->LocalPosition().y;
    const float maxMugshotY = progressPortraitLeft->GetTransform()->LocalPosition().y;
    Vector3 place = portrait.GetTransform()->LocalPosition();
    // Divides by the number of levels: on levels 41 to 60, level 41 is at 0, 51 at 0.5 and 60 at
    // 0.95. An island with a single level thus doesn't divide by zero.
    place.y = Math::Lerp(minMugshotY, maxMugshotY, float(level - first) / float(last - first + 1));
    portrait.GetTransform()->SetLocalPosition(place);
    portrait.Host()->SetActive(true);
    return portrait;
}

void IslandProgressObject::DestroyPortraits() {
    for (const Ref<IslandProgressMugshot> &portrait : std::exchange(progressPortraits, {}))
        Destroy(portrait->Host());
    isLeft = false;
}

// --- Taps ---

void IslandProgressObject::OnPointerClick(PointerEvent &) {
    if (Services::Blockade()->IsBlocked(BlockadeType::Input) || !islandData)
        return;
    // A copy, because closing the panel may reset this row and clear islandData.
    const IslandDictionary::IslandHeader island = *islandData;
    Services::Event()->Dispatch<CloseSocialPanelEvent>();
    ILevelProgressionManager &progression = *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    IslandPagination &pagination = *IslandPagination::Find();
    // In the island's own world only the page changes, and only if another one is shown. From
    // another world, a default island goes through the return to the main map, which takes the
    // island along; other worlds need a switch of the progression model.
    if (progression.Type() == island.worldType) {
        if (pagination.Current() != island.islandID)
            pagination.LoadNewCurrent(island.islandID);
    } else if (island.worldType == WorldType::DEFAULT) {
        pagination.ReturnToMainMap(island.islandID);
    } else {
        progression.SwitchModel(island.worldType, false, true);
    }
}

void IslandProgressObject::OnKOTIButton() {
    if (!islandData)
        return;
    const IslandDictionary::IslandHeader island = *islandData;
    Services::Event()->Dispatch<CloseSocialPanelEvent>();
    // The target is set before either popup is requested. The player's newest island gets the top
    // score popup, earlier ones the scores popup.
    ServiceRef<IKingOfTheIslandManager>()->SetTargetIslandHeader(island);
    AppItemClickedEvent click;
    click.itemID = "king_of_the_island";
    click.Identifier = Services::Translation()->Translate(island.islandNameKey);
    Services::Event()->Dispatch(click);
    if (island.islandID == ServiceRef<User>()->UnlockedEpisode())
        Services::Popup()->DisplayImmediate(std::make_shared<ChefOfTheIslandTopScorePopupConfig>());
    else
        Services::Popup()->DisplayImmediate(std::make_shared<ChefOfTheIslandScoresPopupConfig>());
}

void IslandProgressMugshot::Describe(TypeDescription<IslandProgressMugshot> type) {
    type.Base<Component>().Fields<&IslandProgressMugshot::mugshot, &IslandProgressMugshot::airshipAttachmentPoint>();
}
void IslandProgressObject::Describe(TypeDescription<IslandProgressObject> type) {
    using Self = IslandProgressObject;
    type.Base<AbstractDynamicScrollObject>()
        .Fields<&Self::islandName, &Self::starText, &Self::islandImage, &Self::cloudImage, &Self::fadeInDurationSeconds,
                &Self::islandKing, &Self::islandKingImage, &Self::progressPortraitLeft, &Self::progressPortraitRight,
                &Self::firstIslandPip, &Self::standardStarBox, &Self::completedStarBox, &Self::completionTrophy>()
        .Methods<&Self::OnKOTIButton>();
}
DESCRIBED_TYPE(IslandProgressMugshot, "Tarrowby.IslandProgressMugshot")
DESCRIBED_TYPE(IslandProgressObject, "Tarrowby.IslandProgressObject")

}
