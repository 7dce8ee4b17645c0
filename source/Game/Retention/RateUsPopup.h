#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Not valid for players under age, so the popup doesn't open for them.
struct RateUsPopupConfig : Norvex::PopupConfig {
    RateUsPopupConfig();
    bool Valid() const override;
    static void Describe(TypeDescription<RateUsPopupConfig> type);
};

// Asks for a rating in the phone's store, and remembers when it has asked and which version was rated.
class RateUsPopup final : public BasePopup<> {
public:
    // Opens the store.
    void Affirmative() override;

    void RateApple() const;
    void RateAndroid() const;
    void RateAmazon() const;
    void RateFlexion() const;
    void UpdateRatedVersion() const;

    static void Describe(TypeDescription<RateUsPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    Ref<Label> headerText;
    Ref<Label> mainText;
    // "{server}" stands for the backend's address.
    std::string androidURL;
    std::string amazonURL;
};

}
