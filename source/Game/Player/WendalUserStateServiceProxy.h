#pragma once

#include "Engine/State/IUserStateService.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// The player as the engine library sees it. It looks the User up at every call, so it can be handed out before there is
// a User. Until then reads return defaults, and writes do nothing.
class WendalUserStateServiceProxy final : public Norvex::IUserStateService {
public:
    static void Describe(TypeDescription<WendalUserStateServiceProxy> type);

    int64_t HasPaid() const override;
    void SetHasPaid(int64_t date) override;
    bool HasConnectedFacebook() const override;
    void SetHasConnectedFacebook(bool hasConnected) override;
    std::string PreferredLocale() const override;
    void SetPreferredLocale(const std::string &locale) override;
    // Both throw a MissingReferenceError if there is no User.
    Norvex::ISessions &Sessions() override;
    Norvex::ITutorials &Tutorials() override;
    void Reinitialize() override;
};

}
