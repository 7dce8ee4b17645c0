/*
 * Works out a ranking and shows its entries. A binder stores the ranking in levelFriendScores when
 * it is bound, and each TopLevelScorePlayer reads the place given by its index from there, so the
 * ranking must be bound before its entries. CurrentWalk decides whether the scores come from the
 * walk or from the player's level on the map. The total score binder and the entries also bind
 * again on KingOfTheIslandReadyEvent.
 */
#include "Game/ChefOfTheIsland/TopLevelScores.h"

#include "Game/Accounts/IGameFriends.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// The limit passed to each of the ranking queries. Entries with an index beyond the result hide
// themselves.
static constexpr int32_t longestRanking = 5;

// Null unless the player is on the walk.
static const IBiscaneWalkQuestModel *CurrentWalk() {
    const ServiceRef<IslandManager> islands;
    const AbstractWorld *world = islands ? islands->CurrentIsland() : nullptr;
    if (!world || world->Type() != WorldType::BISCANE_WALK)
        return nullptr;
    // If several walks are found, the first one counts.
    const auto walks = FindEvents<IBiscaneWalkQuestModel>();
    return walks.empty() ? nullptr : walks.front();
}

// --- The ranking ---

void TopLevelScoresBinder::Bind() {
    // On the walk, the level comes from the walk's model, not from the player's CurrentLevel.
    if (const IBiscaneWalkQuestModel *walk = CurrentWalk())
        levelFriendScores = TopLevelScoresUtil::GetQuestTopLevelScores(*walk, walk->CurrentLevel(), longestRanking);
    else
        levelFriendScores = TopLevelScoresUtil::GetTopLevelScores(ServiceRef<User>()->CurrentLevel, longestRanking);
    Host()->SetActive(levelFriendScores.has_value());
}

// Doesn't call the base version, and so never hides its object for want of a ranking. Off the
// walk, levelFriendScores is left as it was.
void FakeBiscaneWalkTopLevelScoresBinder::Bind() {
    handlers.Add<KingOfTheIslandReadyEvent>(this, &FakeBiscaneWalkTopLevelScoresBinder::Rebind);
    if (const IBiscaneWalkQuestModel *walk = CurrentWalk())
        levelFriendScores = TopLevelScoresUtil::GetQuestTopTotalScores(walk, longestRanking);
    // Without the service, or when logged out, the button gets the CONNECT text.
    const auto network = Services::Facebook();
    if (buttonText)
        buttonText->SetText(Services::Translation()->Translate(network && network->LoggedIn() ? INVITE : CONNECT));
}

void FakeBiscaneWalkTopLevelScoresBinder::Unbind() { handlers.Remove(); }

// Bind adds the handler each time, so the old one has to go first, or every event would leave one
// more behind.
void FakeBiscaneWalkTopLevelScoresBinder::Rebind() {
    Unbind();
    Bind();
}

// --- Entries ---

void TopLevelScorePlayer::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Kept before the first Bind can put a player's picture in its place, as ShowPicture needs it
    // as the default.
    defaultProfileSprite = profilePicture->Sprite();
}

// Looks among the game's friends first, then at the player's own profile. An id found in neither
// gives an empty name.
static std::string FirstNameOf(const std::string &networkId) {
    const auto &friends = ServiceRef<IGameFriends>()->Friends();
    if (const auto found = friends.find(networkId); found != friends.end())
        return found->second->FirstName();
    const ServiceRef<IFacebookProfileService> network;
    const FacebookUserPtr own = network ? network->User() : nullptr;
    return own && own->ID() == networkId ? own->FirstName() : "";
}

void TopLevelScorePlayer::Bind() {
    // Added before the early return below, so that an entry hidden for now still binds again when
    // the event comes.
    handlers.Add<KingOfTheIslandReadyEvent>(this, &TopLevelScorePlayer::Rebind);
    const auto &scores = topPlayers->LevelFriendScores();
    // The order matters: the ranking must exist before its size is read, and the index must fit
    // before the score is read. A negative index turns into a huge size_t and fails the same test.
    // With three scores, index 2 is the last that can be shown.
    const bool isShown = scores && size_t(index) < scores->size() && (*scores)[size_t(index)].second > 0;
    Host()->SetActive(isShown);
    if (!isShown)
        return;
    const auto &[id, score] = (*scores)[size_t(index)];
    nameText->SetText(FirstNameOf(id));
    scoreText->SetText(Format("{0:N0}", score));
    // Has the picture shown even if it arrives later.
    SocialSpriteUtility::OnScreenUserIds().push_back(id);
    ShowPicture(id, *profilePicture, defaultProfileSprite, ownProfile);
}

void TopLevelScorePlayer::Unbind() { handlers.Remove(); }

void TopLevelScorePlayer::Rebind() {
    Unbind();
    Bind();
}

void TopLevelScoresBinder::Describe(TypeDescription<TopLevelScoresBinder> type) {
    type.Base<AbstractBindableComponent>();
}
void FakeBiscaneWalkTopLevelScoresBinder::Describe(TypeDescription<FakeBiscaneWalkTopLevelScoresBinder> type) {
    type.Base<TopLevelScoresBinder>().Fields<&FakeBiscaneWalkTopLevelScoresBinder::buttonText>();
}
// Leaves out defaultProfileSprite and handlers, which OnCreated and Bind fill at run time.
void TopLevelScorePlayer::Describe(TypeDescription<TopLevelScorePlayer> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&TopLevelScorePlayer::topPlayers, &TopLevelScorePlayer::index, &TopLevelScorePlayer::nameText,
                &TopLevelScorePlayer::scoreText, &TopLevelScorePlayer::profilePicture,
                &TopLevelScorePlayer::ownProfile>();
}
DESCRIBED_TYPE(TopLevelScoresBinder, "Tarrowby.TopLevelScoresBinder")
DESCRIBED_TYPE(FakeBiscaneWalkTopLevelScoresBinder, "Tarrowby.FakeBiscaneWalkTopLevelScoresBinder")
DESCRIBED_TYPE(TopLevelScorePlayer, "Tarrowby.TopLevelScorePlayer")

}
