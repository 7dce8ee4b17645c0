/*
 * Switches the prize shop between the look of the current theme and its usual look: pictures, text
 * colours, text margins, title and ticket trail. The binders receive the theme's data in
 * BindThemeData, where null means that there is no theme. For that case OnCreated records the
 * usual values, so it has to run before the first BindThemeData, which would otherwise overwrite
 * them. The choice of picture and of atlas lies in two free functions that the binders share.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopPopup.h"
#include "Game/LiveEvents/VillageFair/PrizeShopTheme.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

Sprite *PrizeShopSprite(const PrizeShopThemeData *theme, PrizeShopSpriteId id) {
    if (!theme)
        return nullptr;
    const auto found = theme->Sprites().find(id);
    return found == theme->Sprites().end() ? nullptr : found->second.Get();
}

// Does nothing without a sprite service. The theme's atlas is already at hand and is registered
// directly, while 'usual' is only a reference and has to be loaded first. If the theme has no
// atlas and 'usual' is empty, nothing is registered.
void RegisterPrizeShopAtlas(const PrizeShopThemeData *theme, const WeakReference &usual) {
    const ServiceRef<ISpriteService> sprites;
    if (!sprites)
        return;
    if (theme && theme->SpriteAtlas())
        sprites->RegisterSpriteAtlas(*theme->SpriteAtlas());
    else if (!usual.IsEmpty())
        sprites->LoadAndRegisterSpriteAtlas(usual);
}

// Pairs an image with the id under which the theme's picture for it is looked up.
struct PrizeShopImageMapping {
    PrizeShopSpriteId SpriteId{};
    Tarrowby::ThemedImage ThemedImage;

    // The described names are spelled out as strings, so they do not follow if a member is
    // renamed.
    static void Describe(TypeDescription<PrizeShopImageMapping> type) {
        type.Field<&PrizeShopImageMapping::SpriteId>("SpriteId")
            .Field<&PrizeShopImageMapping::ThemedImage>("ThemedImage");
    }
};

// Gives one picture of the shop the look of the current theme.
class PrizeShopImageThemeBinder : public AbstractThemeBinder<PrizeShopThemeData> {
public:
    static void Describe(TypeDescription<PrizeShopImageThemeBinder> type) {
        using Self = PrizeShopImageThemeBinder;
        type.Base<AbstractBindableComponent>().Fields<&Self::imageMapping, &Self::defaultSpriteAtlas>();
    }

protected:
    void BindThemeData(PrizeShopThemeData *themeData) override {
        // The sprite is null both without a theme and when the theme lacks this picture;
        // ThemedImage gets the null in either case.
        imageMapping.ThemedImage.BindSprite(PrizeShopSprite(themeData, imageMapping.SpriteId));
        RegisterPrizeShopAtlas(themeData, defaultSpriteAtlas);
    }

private:
    PrizeShopImageMapping imageMapping;
    WeakReference defaultSpriteAtlas;
};
DESCRIBED_TYPE(PrizeShopImageThemeBinder, "Tarrowby.PrizeShopImageThemeBinder")

// Gives a ticket the theme's picture. The margins and the colour of the ticket's text change with it.
class PrizeShopTicketThemeBinder final : public PrizeShopImageThemeBinder {
public:
    static void Describe(TypeDescription<PrizeShopTicketThemeBinder> type) {
        using Self = PrizeShopTicketThemeBinder;
        type.Base<PrizeShopImageThemeBinder>().Fields<&Self::amountText, &Self::themeTextMargins>();
    }

protected:
    void OnCreated() override {
        PrizeShopImageThemeBinder::OnCreated();
        const RectTransform &text = *amountText->GetComponent<RectTransform>();
        const Vector2 lowerLeft = text.OffsetMin(), upperRight = text.OffsetMax();
        // Offsets at the upper right count inwards as negative numbers, margins as positive ones,
        // hence the signs. Example: offsets (10, 4) and (-12, -6) give the margins 10, 6, 12, 4,
        // in the order left, top, right, bottom.
        defaultTextMargins = {lowerLeft.x, -upperRight.y, -upperRight.x, lowerLeft.y};
        defaultTextColor = amountText->Color();
    }
    void BindThemeData(PrizeShopThemeData *themeData) override {
        PrizeShopImageThemeBinder::BindThemeData(themeData);
        // The themed margins are a setting of this component and the same for every theme; only
        // the colour comes from the theme's data.
        const Vector4 &margins = themeData ? themeTextMargins : defaultTextMargins;
        RectTransform &text = *amountText->GetComponent<RectTransform>();
        // The reverse of the conversion in OnCreated: margins 10, 6, 12, 4 become the offsets (10,
        // 4) and (-12, -6) again. Change both together.
        text.SetOffsetMin({margins.x, margins.w});
        text.SetOffsetMax({-margins.z, -margins.y});
        amountText->SetColor(themeData ? themeData->ticketTextColor : defaultTextColor);
    }

private:
    Ref<Label> amountText;
    // From the left, the top, the right and the bottom.
    Vector4 themeTextMargins;
    Vector4 defaultTextMargins;
    Color defaultTextColor;
};
DESCRIBED_TYPE(PrizeShopTicketThemeBinder, "Tarrowby.PrizeShopTicketThemeBinder")

// Gives the shop's popup the name and the pictures of the current theme, and flying tickets the theme's trail.
class PrizeShopPopupThemeBinder final : public AbstractThemeBinder<PrizeShopThemeData> {
public:
    static void Describe(TypeDescription<PrizeShopPopupThemeBinder> type) {
        using Self = PrizeShopPopupThemeBinder;
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::popup, &Self::expireText, &Self::defaultSpriteAtlas, &Self::ticketTrails, &Self::images>();
    }

protected:
    void OnCreated() override {
        AbstractThemeBinder::OnCreated();
        defaultTitleKey = popup->GetTitleKey();
        defaultExpireColor = expireText->Color();
        // The first trail stands for all: without a theme, each trail gets its sprite. With no
        // trails there is nothing to record, and LetTrail has nothing to set.
        if (!ticketTrails.empty())
            defaultParticle = ticketTrails.front()->Main().sprite;
    }
    void BindThemeData(PrizeShopThemeData *themeData) override {
        // The second argument lets the image tell a missing theme from a theme without this
        // picture, since the sprite is null in both cases.
        for (PrizeShopImageMapping &image : images)
            image.ThemedImage.BindSprite(PrizeShopSprite(themeData, image.SpriteId), bool(themeData));
        expireText->SetColor(themeData ? themeData->expireTextColor : defaultExpireColor);
        // The usual title returns only when there is no theme. A theme with an empty name key
        // leaves the title as it stands.
        if (!themeData || !themeData->prizeShopNameKey.empty())
            popup->SetTitleText(themeData ? themeData->prizeShopNameKey : defaultTitleKey);
        if (themeData && themeData->particleTexture) {
            Texture *const texture = themeData->particleTexture.Get();
            // The sprite covers the whole texture: one of 64 by 32 gives the rectangle {0, 0, 64,
            // 32}. It is kept in a member because the trails go on using it after this call.
            themedParticle = Sprite::Create(texture, {0, 0, float(texture->Width()), float(texture->Height())});
            LetTrail(themedParticle.get());
        } else if (!themeData) {
            LetTrail(defaultParticle.Get());
        }
        RegisterPrizeShopAtlas(themeData, defaultSpriteAtlas);
    }

private:
    // Sets the sprite on every trail without taking ownership, so the caller must see to it that
    // the sprite lives on.
    void LetTrail(Sprite *particle) {
        for (const Ref<ParticleSystem> &trail : ticketTrails)
            trail->Main().sprite = particle;
    }

    Ref<PrizeShopPopup> popup;
    Ref<Label> expireText;
    WeakReference defaultSpriteAtlas;
    std::vector<Ref<ParticleSystem>> ticketTrails;
    std::vector<PrizeShopImageMapping> images;

    std::string defaultTitleKey;
    Color defaultExpireColor;
    // Only referred to here, as it comes from the first trail, whereas themedParticle is created
    // and owned by this binder.
    Ref<Sprite> defaultParticle;
    Owned<Sprite> themedParticle;
};
DESCRIBED_TYPE(PrizeShopPopupThemeBinder, "Tarrowby.PrizeShopPopupThemeBinder")

}
