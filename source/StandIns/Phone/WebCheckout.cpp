/*
 * Plays a web payment from the sheet to the answer. Init keeps a weak reference to the game's
 * callback, and OpenCheckout shows the sheet and acts on the choice. Paying posts to the backend
 * and reads the order from its answer, while the other choices tell the game at once. The
 * callbacks capture copies of what they need and not the checkout itself, so they don't depend on
 * its lifetime.
 */
#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/SlowAnswers.h"

#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Native/ICheckout.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Types.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/system/HostsideSystemServices.h"
#include "Hostside/Scene/Stage.h"

namespace StandIns {

using Norvex::ICheckoutController;
using Norvex::ICheckoutPurchase;

// Replaces the payment provider's checkout by a sheet over the game. A paid purchase is completed on the backend, and
// the game hears of it three times: by the callback, by the link that leads back, and by getting the focus again.
class WebCheckout final : public ICheckoutController {
public:
    void Init(const std::string &, const std::string &, std::weak_ptr<ICheckoutPurchase> newCallback) override {
        callback = std::move(newCallback);
        // The game hears of the initialization later and not within Init. If its callback is gone
        // by then, nothing happens.
        SlowAnswers::SendLater("checkout", [callback = callback] {
            if (const auto game = callback.lock())
                game->OnInitialized();
        });
    }
    void SetConfiguration(const std::string &, const std::string &) override {}
    std::string GetSdkVersion() const override { return "stand-in"; }

    void OpenCheckout(const std::string &, const std::string &parsedUrl, const std::string &) override {
        PhoneSheet::Show({.name = "WebCheckout",
                          .title = "Pay on the web",
                          .text = "Nothing is charged.",
                          .choices = {"Pay", "Decline", "Cancel"},
                          .keepsFocus = true},
                         [callback = callback, parsedUrl](size_t choice) {
                             // The choice is the index in the list above: 0 pays, 1 declines, and
                             // the rest cancels. Paying doesn't need the game's callback to be
                             // alive, as the purchase is completed on the backend either way. The
                             // other choices give the focus back here, before the game hears the
                             // result; after "Pay" this waits for the backend's answer.
                             const auto game = callback.lock();
                             if (choice == 0)
                                 return Complete(callback, parsedUrl);
                             Stage::Current().SetFocused(true);
                             if (game && choice == 1)
                                 game->OnPurchaseFailed({402, "The card was declined"}, {});
                             else if (game)
                                 game->OnPurchaseCanceled({0, "The player went back"}, {});
                         });
    }

    static void Describe(TypeDescription<WebCheckout> type) { type.Interface<ICheckoutController>(); }

private:
    static void Complete(const std::weak_ptr<ICheckoutPurchase> &callback, const std::string &address) {
        using namespace Kelvane::CommonSdk;
        const auto onAnswer = [callback](const HttpResponsePtr<> &response) {
            // Throwing hands a refused or empty answer to onError, which is chained behind this
            // handler.
            if (!response->IsSuccess() || !response->Body())
                throw std::runtime_error("The payments refused the request");
            const Bytes &body = *response->Body();
            const Dictionary paid =
                Json::Parse({reinterpret_cast<const char *>(body.data()), body.size()}).AsDictionary();
            const std::string order(paid["orderId"].AsText());
            if (const auto game = callback.lock())
                game->OnPurchaseSuccess({order, "card"});
            OpenLink("tarrowby://payments/" + std::string(paid["purchaseId"].AsText()) +
                     "?status=success&orderId=" + order);
            Stage::Current().SetFocused(true);
        };
        const auto onError = [callback](const std::exception_ptr &) {
            Stage::Current().SetFocused(true);
            if (const auto game = callback.lock())
                game->OnPurchaseFailed({500, "The payment did not arrive"}, {});
        };
        CommonInjector::Create()
            ->RawHttpService()
            .Value()
            ->Request(HttpRequestBuilder<>::Post(address + "/complete").Body(Bytes{'{', '}'}).Build())
            ->Then(onAnswer)
            ->Catch(onError);
    }
    static void OpenLink(const std::string &link) {
        const auto injector = gs::GS::GetInjector();
        // The cast gives null if the system services are of another type. Then, or without an
        // injector, the link is dropped silently.
        auto *system = injector ? dynamic_cast<gs::system::HostsideSystemServices *>(
                                      &injector->GetService<gs::system::SystemServices>())
                                : nullptr;
        if (system)
            system->OnDeeplinkCalled(link);
    }

    std::weak_ptr<ICheckoutPurchase> callback;
};
DESCRIBED_TYPE(WebCheckout, ICheckoutController::ClassName)

}
