/*
 * Puts the player together from its components and storages. AddComponents runs inside the
 * constructor of User, before anything is initialised, and ends by attaching the storages. The
 * order of the lines matters in both functions: a component or storage that is given another one
 * needs it to exist already.
 */
#include "Game/Player/Avatars/AvatarStorages.h"
#include "Game/Player/Days/AdRecords.h"
#include "Game/Player/Days/CountPerDayRecord.h"
#include "Game/Player/Days/WinsPerDay.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "Game/Player/EventRecords/Timebox.h"
#include "Game/Player/EventRecords/Tournaments.h"
#include "Game/Player/Experiments/ExperimentCohortStorage.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PersistentTiersManager.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/Records/FomoBoxData.h"
#include "Game/Player/Records/Inbox.h"
#include "Game/Player/Records/InboxV3Data.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/Records/PVPData.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/Segmentation/Segmentation.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/Sessions/DeepLinkProcessing.h"
#include "Game/Player/Sessions/GameSettings.h"
#include "Game/Player/Sessions/Presence.h"
#include "Game/Player/Sessions/SessionData.h"
#include "Game/Player/StateDeltasLog.h"
#include "Game/Player/Stats.h"
#include "Game/Player/ThemeStateData.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Player/Worlds/BoostARewardData.h"
#include "Game/Player/Worlds/LevelProgressionManager.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"

namespace Tarrowby {

// Attaches the storages of the player's state. A storage that gets another one as its constructor's last argument lies
// in that one's dictionary.
static void AttachStorages(Norvex::ModuleOwner<Norvex::IStorageService> &user) {
    // Hands the storage to the user and returns a plain pointer for use as a parent below. The
    // pointer relies on the user to keep the storage.
    const auto attach = [&user]<typename T>(const std::shared_ptr<T> &storage) {
        user.AttachModule(storage);
        return storage.get();
    };
    auto *const experiments = attach(std::make_shared<LocalExperimentsStorage>("localExperiments"));
    attach(std::make_shared<ExperimentCohortStorage>("OM_FTUE", "om_ftue_test", 0, experiments));
    auto *const pets = attach(std::make_shared<PetStorage>("pets"));
    // Parents are attached before what lies in them. The "unlocked" storage lies in "pets", and
    // the unlock storage after it lies in "unlocked", two levels below "pets".
    auto *const unlocked = attach(std::make_shared<UnlockedPetsStorage>("unlocked", pets));
    attach(std::make_shared<AvatarUnlockStorage>("unlock", "timestamp", "level", unlocked));
    auto *const wardrobe = attach(std::make_shared<PetWardrobe>("wardrobe", pets));
    attach(std::make_shared<AvatarWearablesStorage>("wearables", wardrobe));
    attach(std::make_shared<AvatarOutfitStorage>("outfit", unlocked));
    attach(std::make_shared<AvatarNewWearableStorage>("newWearables", wardrobe));
}

// Adds the components in the order in which they are initialised, and bound again when the state is replaced.
// GetComponent searches in the same order.
void User::AddComponents() {
    // Today and the week before it.
    constexpr int32_t KEPT_DAYS = 8;

    // GetComponent returns the first match, so if two components share a base type, the one added
    // earlier answers for that type.
    Add<Tarrowby::Sessions>();
    Add<Presence>();
    Add<Tarrowby::Tutorials>();
    Add<Timebox>();
    // Timebox has to be added above this line, or GetComponent returns null and the null is
    // dereferenced.
    Add<WendalInventory>(*GetComponent<Timebox>());
    Add<Levels>();
    Add<RainbowRun>();
    Add<Stats>();
    // This component gets the player while it is still being built, as do LevelProgressionManager
    // and PersistentTiersManager. In their constructors, GetComponent can find only the components
    // added before them.
    Add<PlayStats>(*this);
    Add<LevelProgressionManager>(*this);
    Add<UnlockedAirships>();
    Add<OfferData>();
    Add<BoostARewardData>();
    // No component is added as a plain Inventory. GetComponent tests with dynamic_cast, so one
    // added above that derives from Inventory answers, and this line has to stay below it.
    Add<SelectedBoosters>(GetComponent<Inventory>()->Boosters());
    Add<StateDeltasLog>();
    Add<PVPData>();
    Add<Inbox>();
    Add<InboxV3Data>();
    Add<BiscaneCalendarUserData>();
    Add<DailySpinnerData>();
    Add<DailySpinnerV2Data>();
    Add<WordProviderData>();
    Add<PaymentLinkData>();
    Add<ThemeStateData>();
    Add<Achievements>();
    Add<PersistentTiersManager>(*this);
    Add<GameSettings>();
    Add<WinsPerDay>();
    Add<WinsPerDayComponent>(KEPT_DAYS);
    Add<AdsPerDayComponent>(KEPT_DAYS);
    Add<SessionData>();
    Add<RewardTracksData>();
    Add<Teams>();
    Add<Leagues>();
    Add<DeepLinkProcessing>();
    Add<UserIcon>();
    Add<DesperateBuyStats>();
    Add<PurchaseHistory>();
    Add<PricePointHistory>();
    Add<SuperRainbowCake>();
    Add<OutOfCoinsUserData>();
    Add<CoinSpendHistory>();
    Add<CoinBalanceHistory>();
    Add<InterstitialAdWatchHistory>();
    Add<Segmentation>();
    Add<FomoBoxData>();
    Add<Tournaments>();
    // The storages are modules and not components: they go through AttachModule instead of Add, so
    // GetComponent doesn't search them.
    AttachStorages(*this);
}

}
