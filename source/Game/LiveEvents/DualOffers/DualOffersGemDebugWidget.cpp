/*
 * Builds a debug page whose dropdown switches the theme of the first DualOffersGemModel found. The
 * list is filled once from the model's theme keys, and a later choice is applied to whichever
 * model is found at that time.
 */
#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/DualOffers/DualOffersGemModel.h"
#include "Game/UI/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Dropdown.h"

namespace Tarrowby {

// Dresses the two offers in another theme.
class DualOffersGemDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<DualOffersGemDebugWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"DualOffers"});
    }
};
DESCRIBED_TYPE(DualOffersGemDebugWidget, "Tarrowby.DualOffersGemDebugWidget")

void DualOffersGemDebugWidget::BindOrGenerateUI(SceneObject &root) {
    // The lookup itself is kept rather than its result, since the model seen here may be gone when
    // a theme is chosen.
    const auto find = &FindFirstGemModel<DualOffersGemModel>;
    const DualOffersGemModel *model = find();
    if (!model) {
        AddLabel(root, "Failed to load DualOffersGemModel");
        return;
    }
    const auto themes = model->GetAvailableThemeKeys().value_or(std::vector<std::string>());
    AddLabel(root, "Current Theme");
    // The callback holds its own copy of the keys, so the chosen index fits the list in the
    // dropdown even if the model's keys change later.
    AddDropdown(root, themes, model->CurrentThemeKey()).ValueChanged.Add({this, [find, themes](int chosen) {
                                                                              if (auto *sale = find())
                                                                                  sale->SetCurrentThemeKey(
                                                                                      themes.at(size_t(chosen)));
                                                                          }});
}

}
