/*
 * Loads a product from JSON for each row of a table and checks its answers for the prices 2 and 3
 * and for loading. The validators that a row names are parts of the same JSON file. The
 * "validators" list decides about a price and "loadValidators" about loading, and neither changes
 * the other's answer.
 */
#include "Game/UI/Templates/FactoryProductDefinition.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

namespace Tarrowby {

namespace {

struct EvenPrice : Norvex::DataAssetValidator<int32_t> {
    bool IsDataValid(const int32_t &price) override { return price % 2 == 0; }
    static void Describe(TypeDescription<EvenPrice> type) { type.Base<Norvex::AssetValidator>(); }
};
struct PricedProduct : FactoryProductDefinition<int32_t> {
    std::string Type() const override { return "priced"; }
    static void Describe(TypeDescription<PricedProduct> type) { type.Base<FactoryProductDefinition<int32_t>>(); }
};
DESCRIBED_TYPE(EvenPrice, "Tests.EvenPrice")
DESCRIBED_TYPE(PricedProduct, "Tests.PricedProduct")

using ProductDefinitionTest = StageTest;

TEST_F(ProductDefinitionTest, AllValidatorsMustAgree) {
    // An empty list accepts both prices, one refusal outweighs an approval, and a null entry
    // refuses. With "#even" alone, 3 % 2 is 1, so 3 fails while 2 passes.
    const struct {
        std::string fields;
        bool accepts2, accepts3, loads;
    } cases[] = {{R"("validators": [])", true, true, true},
                 {R"("validators": ["#even"])", true, false, true},
                 {R"("validators": ["#even", "#no"])", false, false, true},
                 {R"("validators": [null])", false, false, true},
                 {R"("loadValidators": ["#even", "#no"])", true, true, false}};
    for (const auto &[fields, accepts2, accepts3, loads] : cases) {
        // "#no" sets no "value", and the rows rely on it answering false.
        const std::string parts = R"("#even": {"type": "EvenPrice"}, "#no": {"type": "ConstantValidator"})";
        ContentLoader::Current().Mount("shop",
                                       {{"Item.json", R"({"type": "PricedProduct", )" + fields + "," + parts + "}"}});
        const auto product = ContentLoader::Current().Load<PricedProduct>("shop/Item");
        EXPECT_EQ(std::tuple(product->IsDataValid(2), product->IsDataValid(3), product->ShouldLoad()),
                  std::tuple(accepts2, accepts3, loads))
            << fields;
    }
}

}

}
