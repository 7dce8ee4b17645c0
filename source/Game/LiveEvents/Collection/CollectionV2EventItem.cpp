/*
 * Fills the welcome screen tile of a collection from its model: character picture, title and the
 * bar of the current tier. Setup has to run before Bind, since it finds the model and makes the
 * builder that Bind asks for the bar's data. Bind then waits for two results, the bar data and the
 * sprite, and ShowEvent draws both at once. Unbind takes the handler off the info button again.
 */
#include "Game/LiveEvents/Collection/CollectionV2ThemeTables.h"
#include "Game/LiveEvents/Collection/CollectionV2ViewDataBuilder.h"
#include "Game/Welcome/WelcomeEventInfoItem.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using namespace Norvex;

// The tile of a collection on the welcome screen.
class CollectionV2EventItem final : public WelcomeEventInfoItem {
    using Self = CollectionV2EventItem;

public:
    void Setup(IComponentHolder &model) override {
        collectionV2GemModel = dynamic_cast<CollectionV2GemModel *>(&model);
        // The cast gives null for a model of another kind. Then no builder exists, and Bind must
        // return before it uses one.
        if (collectionV2GemModel)
            collectionV2ViewDataBuilder =
                std::make_unique<CollectionV2ViewDataBuilder>(collectionV2GemModel->ClosedChestTierMap());
        WelcomeEventItem::Setup(model);
    }

    void Bind() override {
        WelcomeEventItem::Bind();
        AddOnce(infoButton->Clicked, {this, &Self::OnInfoClick});
        if (!collectionV2GemModel)
            return;
        const auto bar = collectionV2ViewDataBuilder->GetFutureProgressBarViewDataCurrentTier(*collectionV2GemModel);
        const auto character =
            Services::Asset()->Load<Sprite>(scriptableCollectionV2WelcomeEventThemeTable->GetCharacterSprite(
                collectionV2GemModel->WelcomeBannerCharacterKey()));
        // The inner callback copies `loaded`, because the sprite may arrive after the outer
        // callback has returned and its reference has ended. Nesting the two makes the picture,
        // bar and title change together.
        bar->WithValue({this, [this, character](const CollectionV2EventProgressBarView::ViewData &loaded) {
                            character->WithValue(
                                {this, [this, loaded](const Ref<Sprite> &sprite) { ShowEvent(loaded, sprite.Get()); }});
                        }});
    }
    void Unbind() override {
        infoButton->Clicked.Remove(Action(this, &Self::OnInfoClick));
        WelcomeEventItem::Unbind();
    }

    static void Describe(TypeDescription<CollectionV2EventItem> type) {
        type.Base<WelcomeEventItem>()
            .Fields<&Self::characterImage, &Self::progressBarView, &Self::infoButton,
                    &Self::scriptableCollectionV2WelcomeEventThemeTable>();
    }

private:
    void BindBackgroundSprite() override { Switch(backgroundImage, true); }
    void ShowEvent(const CollectionV2EventProgressBarView::ViewData &bar, Sprite *character) {
        // The callbacks may come later than Bind, so the model is checked again before its title
        // key is read.
        if (!collectionV2GemModel)
            return;
        characterImage->SetSprite(character);
        progressBarView->FullyUpdateViewData(bar);
        eventTitle->SetText(Services::Translation()->Translate(collectionV2GemModel->PopupTitleKey()));
    }

    Ref<Image> characterImage;
    Ref<CollectionV2EventProgressBarView> progressBarView;
    Ref<Button> infoButton;
    Ref<ScriptableCollectionV2WelcomeEventThemeTable> scriptableCollectionV2WelcomeEventThemeTable;

    Ref<CollectionV2GemModel> collectionV2GemModel;
    // Kept as a member, since destroying the builder ends its requests. A second Setup with a
    // collection replaces it.
    std::unique_ptr<CollectionV2ViewDataBuilder> collectionV2ViewDataBuilder;
};
DESCRIBED_TYPE(CollectionV2EventItem, "Tarrowby.CollectionV2EventItem")

}
