/*
 * Shows a store price on a label and writes it again when updated prices are announced. Show
 * attaches a PriceText to the label's object and stores the SKU and text key, which
 * OnPricesUpdated later uses to fetch and write the new price. Both go through Write, which
 * remembers the exact text so that a label that was since given another text is left alone.
 */
#include "Game/UI/Text/PriceText.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/CatalogueEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void PriceText::Show(Label &label, const HardStoreItem &item, std::string_view textKey) {
    Show(label, item.storekitSku, item.StorekitPrice, textKey);
}

void PriceText::Show(Label &label, std::string_view storekitSku, std::string_view price, std::string_view textKey) {
    auto *text = label.GetComponent<PriceText>();
    // The handler is added only along with a new component, so showing another price on the same
    // label replaces the SKU and key without registering twice.
    if (!text) {
        text = label.Host()->AddComponent<PriceText>();
        text->label = &label;
        Services::Event()->AddEventHandler<HardStoreItemPricesUpdatedEvent>(text, &PriceText::OnPricesUpdated);
    }
    text->sku = storekitSku;
    text->key = textKey;
    text->Write(price);
}

void PriceText::Write(std::string_view price) {
    written = key.empty() ? price : Services::Translation()->Translate(key, std::string(price));
    label->SetText(written);
}

void PriceText::OnPricesUpdated() {
    // Changes nothing if the label shows something else by now.
    if (!label || label->Text() != written)
        return;
    const ServiceRef<Norvex::IStoreItemProvider> catalogue;
    // An empty price means that there is nothing better to show, so the label keeps the old one.
    if (const std::string price = catalogue ? catalogue->GetLocalizedPriceStringForSKU(sku) : ""; !price.empty())
        Write(price);
}

float PriceText::AmountOf(const HardStoreItem &item) {
    const ServiceRef<IStoreService> store;
    // A store that is missing, not initialized or without a positive price counts as 0, which
    // selects the item's own price.
    const double told = store && store->Initialized() ? store->GetProductStorePrice(item.storekitSku) : 0;
    return told > 0 ? float(told) : item.Price();
}

}
