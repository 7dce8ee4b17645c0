/*
 * Brings a tapped link to the game. A link to the game's own address is delivered at once; another
 * is requested from the web first, and the answer decides whether the link itself or the address
 * in the answer is delivered. Delivery calls the services component in the scene or, while there
 * is none, keeps the link in a process-wide activity until TakeDeeplinks fetches it.
 */
#include "StandIns/Phone/OpenedLink.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "GameServices/system/HostsideSystemAdapter.h"
#include "GameServices/system/HostsideSystemServices.h"
#include "Hostside/Device/IAppLinks.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Web/WebRequest.h"

namespace StandIns {

namespace {

class LinkActivity final : public gs::system::IDeeplinkActivity {
public:
    // The exchange leaves an empty list behind, so a kept link is handed out once.
    std::vector<std::string> TakeDeeplinks() override { return std::exchange(links, {}); }
    void SetGameObject(const std::string &name) override { gameObject = name; }

    void Deliver(const std::string &link) {
        SceneObject *const game = SceneObject::Find(gameObject);
        const auto services = game ? game->GetComponent<gs::system::HostsideSystemServicesComponent>() : nullptr;
        if (services)
            services->DeeplinkCalled(link);
        else
            links.push_back(link);
    }

private:
    std::vector<std::string> links;
    std::string gameObject = "gsHostsideSystemServices";
};

// The phone's browser, with its requests that find out where short links lead.
struct Browser {
    std::shared_ptr<LinkActivity> activity = std::make_shared<LinkActivity>();
    // The handler in OpenedLink::Open holds a reference to its request. The unique_ptr keeps that
    // address valid while the vector grows.
    std::vector<std::unique_ptr<WebRequest>> requests;
};
constinit ProcessWide<Browser> browser;

// Whether links to this address open the game.
bool IsOfTheGame(std::string_view address) { return address.starts_with("https://tarrowby.example/"); }

}

void OpenedLink::Open(const std::string &link) {
    const std::shared_ptr<LinkActivity> activity = browser.Get().activity;
    gs::system::HostsideSystemAdapter::SetDeeplinkActivity(activity);
    if (IsOfTheGame(link))
        return activity->Deliver(link);
    WebRequest &request = *browser.Get().requests.emplace_back(std::make_unique<WebRequest>("GET", link));
    request.SetHeader("Accept", "text/uri-list");
    request.OnCompleted.Add([&request, activity, link] {
        // Anything but a 200 with a list of addresses, a failed request included, delivers the
        // link as it was tapped. The type is compared by its start, since parameters such as ";
        // charset=utf-8" may follow it.
        const bool isShort = request.ResponseCode() == 200 && request.ResponseHeaders().contains("Content-Type") &&
                             request.ResponseHeaders().at("Content-Type").starts_with("text/uri-list");
        activity->Deliver(isShort ? std::string(request.Body().begin(), request.Body().end()) : link);
    });
    request.Send();
}

class AppLinks final : public Hostside::IAppLinks {
public:
    bool Open(const std::string &address) override {
        // Other addresses are turned down here, so this way in never leads to a web request.
        if (!IsOfTheGame(address))
            return false;
        OpenedLink::Open(address);
        return true;
    }

    static void Describe(TypeDescription<AppLinks> type) { type.Interface<IAppLinks>(); }
};
DESCRIBED_TYPE(AppLinks, Hostside::IAppLinks::ClassName)

}
