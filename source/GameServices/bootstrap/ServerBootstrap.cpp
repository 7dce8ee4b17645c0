/*
 * Runs two halves side by side: one "sbs" request with what the Bootstrappable services ask for,
 * and the start of the dependencies. numPending counts the halves still open, and success holds
 * the dependencies' result until the last half reports it. A good answer is handed to the same
 * services and counted. A bad one reports failure at once and isn't counted, so numPending can't
 * reach 0 and report a second time.
 */
#include "GameServices/bootstrap/ServerBootstrap.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/di/Injector.h"
#include "GameServices/util/PlatformUtils.h"

namespace gs::bootstrap {

void ServerBootstrap::Start(di::Injector &injector) {
    constexpr int32_t timeout = 15000;
    const Dictionary params;
    for (Bootstrappable *service : injector.IterateServices<Bootstrappable>()) {
        // A service without a request isn't remembered either, so HandOut doesn't call its
        // OnBootstrap.
        if (const Dictionary request = service->BootstrapRequest()) {
            params.Set(service->BootstrapKey(), request);
            bootstrappables.push_back(service);
        }
    }
    // Set before both calls below, so that a half that finishes within its call is counted too.
    numPending = 2;
    conn.Post("sbs", params, Delegate(this, &ServerBootstrap::OnAnswer), timeout, false, true);
    BootstrapDependencies(injector, {this, [this](bool result) {
                                         success = result;
                                         CountDown();
                                     }});
}

void ServerBootstrap::OnAnswer(const Dictionary &envelope) {
    if (HandOut(envelope))
        CountDown();
    else
        OnCompleted(false);
}

bool ServerBootstrap::HandOut(const Dictionary &envelope) {
    // Phones are often without a network, so a failure is only a warning there.
    const bool isMobile = util::PlatformUtils::IsMobile();
    if (const Value error = ValueAt(envelope, "error"); error.IsText()) {
        if (isMobile)
            logger.Warn("Client warning: {0}", error.AsText());
        else
            logger.Error("Client error: {0}", error.AsText());
        return false;
    }
    const Dictionary answer = DictionaryAt(envelope, "params");
    // An answer without "s" passes; only an explicit false refuses the start.
    if (!answer || ValueAt(answer, "s") == Value(false)) {
        if (isMobile && Lenient<bool>(envelope, "timeout").value_or(false))
            logger.Warn("Bootstrapping warning: {0}", envelope);
        else
            logger.Error("Bootstrapping error: {0}", envelope);
        return false;
    }
    try {
        // The first service that throws ends the loop: those after it get no data, and the start
        // fails.
        for (Bootstrappable *service : bootstrappables)
            service->OnBootstrap(DictionaryAt(answer, service->BootstrapKey()));
        return true;
    } catch (...) {
        logger.Error("Error bootstrapping", std::current_exception());
        return false;
    }
}

void ServerBootstrap::CountDown() {
    if (--numPending == 0)
        OnCompleted(success);
}

void ServerBootstrap::Describe(TypeDescription<ServerBootstrap> type) { type.Constructor<connection::Connection &>(); }
DESCRIBED_TYPE(ServerBootstrap, "gs.bootstrap.ServerBootstrap")

}
