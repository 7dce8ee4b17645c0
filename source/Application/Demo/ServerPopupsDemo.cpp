/*
 * Reads popup descriptions from local folders and shows them through the game services' own popup
 * classes. Once the app is initialized, the routine ShowAll() runs without end and awaits Show()
 * or ShowOlder() for one popup at a time. Callbacks from downloads and popups don't continue the
 * work themselves: they set flags, which the routines wait for. The current popup is kept in a
 * member, where the callbacks and helper methods can reach it.
 */
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Time.h"
#include "GameServices/GS.h"
#include "GameServices/cache/CacheManager.h"
#include "GameServices/crm/v3/AssetManagers.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"
#include "GameServices/crm/v3/popup/DefaultCustomerRelationshipPopup.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/net/Network.h"
#include "GameServices/popup/PopupFactory.h"
#include "GameServices/system/SystemServices.h"
#include "GameServices/util/GSSceneObjectFactory.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using gs::OptionalText;
using namespace gs::crm::v3;

namespace {

// The demo's store: all products have the same made-up price, and none can be bought.
struct DemoPrices final : gs::mtx::StorekitHandler {
    bool IsReady() override { return true; }
    bool IsValid(std::string_view) override { return true; }
    OptionalText GetPrice(std::string_view) override { return "$6.99"; }
    // Ignores the pending purchase, so it is neither completed nor failed here.
    void StartPurchase(const std::shared_ptr<PendingPurchase> &) override {}
};

// Returns the popups in the folder by their names, as the backend would send them now.
std::map<std::string, Dictionary> ReadDescriptions(std::string_view folder) {
    std::map<std::string, Dictionary> descriptions;
    const std::filesystem::path popups = Folders::Content() / "backend" / "campaigns" / folder;
    // The key is the file name without its extension, so "badge.json" becomes "badge", the name
    // that Show() looks for. The map sorts by name, which makes the order of the popups
    // independent of the folder's. Of two files with the same stem, the first one read stays. A
    // missing folder throws.
    for (const auto &file : std::filesystem::directory_iterator(popups))
        descriptions.emplace(file.path().stem(), Json::Parse(ServerRoot::Fill(ReadFile(file))).AsDictionary());
    return descriptions;
}

// Collects the addresses of all pictures in the tree.
void Collect(const Value &tree, std::vector<std::string> &addresses) {
    if (tree.IsList())
        for (const Value &item : tree.AsList())
            Collect(item, addresses);
    // Ends the recursion at plain values, and also for lists, whose items have been visited above.
    if (!tree.IsDictionary())
        return;
    for (const auto &[key, value] : tree.AsDictionary()) {
        const bool isPicture = key == "url" || key == "hitUrl" || key == "overUrl";
        // Other values under these keys are skipped here but still searched below. An address that
        // occurs twice is added twice.
        if (isPicture && value.IsText() && value.AsText().ends_with(".svg"))
            addresses.emplace_back(value.AsText());
        Collect(value, addresses);
    }
}

}

// Shows the popups of all campaigns one after the other, those of the older kind last, again and again. As in the game,
// their pictures are downloaded first.
class ServerPopupsDemo final : public Component {
public:
    static void Describe(TypeDescription<ServerPopupsDemo> type) {
        type.Base<Component>().Fields<&ServerPopupsDemo::badgePlace>();
    }

private:
    void OnStart() override {
        Norvex::RootProjectContext::OnAppInitialized().Add({this, [this] { StartRoutine(ShowAll()); }});
    }

    template <typename T>
    static T &Service() {
        // ShowAll() waits for the injector before it first gets here.
        return Require(gs::GS::GetInjector(), "client").GetService<T>();
    }

    Routine ShowAll() {
        co_await WaitUntil([] { return gs::GS::GetInjector() != nullptr; });
        const std::map<std::string, Dictionary> popups = ReadDescriptions("popups");
        const std::map<std::string, Dictionary> older = ReadDescriptions("older");
        // Only the newer popups are searched for pictures. ShowOlder() has the factory fetch the
        // files of the older ones.
        std::vector<std::string> files;
        for (const auto &[name, description] : popups)
            Collect(description, files);
        // Loads the files at once, whatever level the player has reached.
        DLCAssetManager(Service<gs::dlc::DLC>()).LoadAssets(files);
        Service<gs::dlc::DLC>().DLCFinished.Add(Delegate(this, &ServerPopupsDemo::OnDownloaded));
        co_await WaitUntil([this] { return hasPictures; });
        // Suspends only while a popup is awaited, so at least one of the two folders must hold a
        // description.
        while (true) {
            for (const auto &[name, description] : popups)
                co_await Show(name, description);
            for (const auto &[name, description] : older)
                co_await ShowOlder(name, description);
        }
    }
    // The |= keeps the flag set when other packages finish later.
    void OnDownloaded(const gs::dlc::DLCEventArgs &args) { hasPictures |= args.dlcId == "crm_v3"; }

    // Takes its arguments by value, so that the routine has its own while it is suspended.
    Routine Show(std::string name, Dictionary description) {
        SetEnds(description);
        const auto helper = std::make_shared<actions::SaleActionHelper>(Service<AssetManager>(), prices);
        shown = std::make_shared<popup::DefaultCustomerRelationshipPopup>(name, description, helper, Dictionary());
        // Reset before the handlers are added and loading starts. Otherwise the flags of the
        // previous popup would end the waits below at once, or a reset that came later could wipe
        // out a new signal.
        isReady = isClosed = false;
        shown->OnReady.Add({this, [this] { isReady = true; }});
        shown->OnClose.Add({this, [this] { isClosed = true; }});
        shown->OnButtonClicked.Add(Delegate(this, &ServerPopupsDemo::OnClicked));
        shown->Load();
        co_await WaitUntil([this] { return isReady; });
        // The badge gets its place after loading but before it is opened.
        if (name == "badge")
            shown->AttachTo(*badgePlace, {});
        shown->Open(true);
        co_await WaitUntil([this] { return isClosed; });
    }
    // Replaces "@afterFirstStartInSeconds" by the time that it stands for, as the backend does.
    static void SetEnds(const Dictionary &description) {
        // At Unix second 1,000,000, an entry of 3600 becomes 1,003,600. The result is a number and
        // no longer a dictionary, so an asset that has been converted is left alone if it comes by
        // again.
        for (const Value &asset : description["assets"].AsList()) {
            const Value *end = asset.AsDictionary().Find("timestamp");
            if (end && end->IsDictionary())
                asset.AsDictionary().Set("timestamp",
                                         double(DateTime::UtcNow().UnixSeconds()) +
                                             Convert<double>(end->AsDictionary()["@afterFirstStartInSeconds"]));
        }
    }
    void OnClicked(const std::string &, const std::vector<popup::RelatedAction> &relatedActions) {
        // Handles the actions in their order. Each one other than "show" and "hide" closes the
        // popup, while an empty list leaves it as it is.
        for (const auto &[action, target] : relatedActions) {
            if (action == "show")
                shown->ShowAsset(target);
            else if (action == "hide")
                shown->HideAsset(target);
            else
                shown->Close();
        }
    }

    Routine ShowOlder(std::string name, Dictionary description) {
        // The factory's methods expect the description under the key "popup".
        const Dictionary event{{"popup", description}};
        // Set up for the first older popup and then reused for the others. The pointer doesn't own
        // the factory.
        if (!factory)
            factory = &Service<gs::util::GSSceneObjectFactory>().GetPopupFactory()->init(
                Service<gs::system::SystemServices>(), Service<gs::cache::CacheManager>(), Service<gs::dlc::DLC>(),
                Service<gs::net::Network>());
        factory->updateFileCache(factory->getFilesForEvent(event));
        // Capturing by reference works because the routine's variables outlive the wait.
        const auto isDownloaded = [&] { return factory->filesValid(factory->getFilesForEvent(event)); };
        co_await WaitUntil(isDownloaded);
        olderPopup = factory->build(name, event);
        co_await WaitUntil([this] { return olderPopup->isLoaded(); });
        // Reset before the handler is added, since Show() uses the same flag.
        isClosed = false;
        olderPopup->onButtonClick.Add({this, [this](const gs::popup::ButtonClickArgs &) { isClosed = true; }});
        Vector2Int screen;
        while (!isClosed) {
            // std::exchange() stores the current size and returns that of the last pass, so the
            // popup is placed again only when the size has changed. The first pass compares with
            // the default value.
            if (std::exchange(screen, Screen::Size()) != Screen::Size())
                PlaceOlder();
            co_await NextFrame();
        }
        olderPopup->hide();
        olderPopup->Dispose();
    }
    void PlaceOlder() {
        olderPopup->hide();
        // Starts again from full size, so that a popup that was shrunk for a small window can grow
        // with it. The loop relies on width() and height() following the scale: a width of 1000 on
        // a screen of 900 takes three steps, 950, 902.5 and about 857. The popup is then centred
        // with about 21 on either side.
        olderPopup->SetScale(1);
        while (olderPopup->width() > Screen::Width() || olderPopup->height() > Screen::Height())
            olderPopup->SetScale(olderPopup->scale() * 0.95);
        olderPopup->SetX((Screen::Width() - olderPopup->width()) / 2);
        olderPopup->SetY((Screen::Height() - olderPopup->height()) / 2);
        olderPopup->show();
    }

    // Where the campaigns' badge is shown. In the game, its place is on the map.
    Ref<SceneObject> badgePlace;

    DemoPrices prices;
    bool hasPictures = false;
    std::shared_ptr<popup::DefaultCustomerRelationshipPopup> shown;
    bool isReady = false;
    bool isClosed = false;
    gs::popup::PopupFactory *factory = nullptr;
    Ref<gs::popup::Popup> olderPopup;
};
DESCRIBED_TYPE(ServerPopupsDemo, "Tarrowby.ServerPopupsDemo")

}
