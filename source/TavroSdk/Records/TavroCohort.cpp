#include "TavroSdk/Records/TavroCohort.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Kelvane::TavroSdk {

static std::string ShownEntry(const std::string &text) { return text + " "; }

static std::string ShownEntry(const Value &entry) {
    if (entry.IsText())
        return ShownEntry(std::string(entry.AsText()));
    if (entry.IsDictionary())
        for (const auto &[name, value] : entry.AsDictionary()) {
            const bool isTree = value.IsDictionary() || value.IsList();
            return Format("{0} {1} ", name,
                          isTree           ? Json::Stringify(value)
                          : value.IsNull() ? ""
                                           : Convert<std::string>(value));
        }
    return "";
}

template <typename Number>
static std::string ShownEntry(const OrderedMap<Number> &condition) {
    std::string text;
    for (const auto &[name, number] : condition)
        text += Format("{0} {1} ", name, number);
    return text;
}

template <typename Entries>
static std::string ShownRule(const Entries *include, const Entries *exclude) {
    std::string text;
    const auto add = [&text](const char *label, const Entries *entries) {
        if (!entries)
            return;
        text += label;
        for (const auto &entry : *entries)
            text += ShownEntry(entry);
    };
    add("Include: ", include);
    add("Exclude: ", exclude);
    return text;
}

std::string TavroCohort::IncludeExcludeInfo::ToString() const { return ShownRule(Include.get(), Exclude.get()); }

std::string TavroCohort::AppVersionIncludeExcludeInfo::ToString() const {
    return ShownRule(Include ? &Include : nullptr, Exclude ? &Exclude : nullptr);
}

template <typename Number>
std::string TavroCohort::IncludeExcludeFromToInfo<Number>::ToString() const {
    return ShownRule(Include.get(), Exclude.get());
}
template struct TavroCohort::IncludeExcludeFromToInfo<int64_t>;
template struct TavroCohort::IncludeExcludeFromToInfo<float>;

std::string TavroCohort::CohortProperties::ToString() const {
    std::string text = "Expression: " + Expression.value_or("");
    if (StrProperty)
        text += ", StrProperty: " + StrProperty->ToString();
    if (NumProperty)
        text += ", NumProperty: " + NumProperty->ToString();
    return text;
}

void TavroCohort::IncludeExcludeInfo::Describe(TypeDescription<IncludeExcludeInfo> type) {
    type.Field<&IncludeExcludeInfo::Include>("include").Field<&IncludeExcludeInfo::Exclude>("exclude");
}
void TavroCohort::AppVersionIncludeExcludeInfo::Describe(TypeDescription<AppVersionIncludeExcludeInfo> type) {
    type.Field<&AppVersionIncludeExcludeInfo::Include>("include").Field<&AppVersionIncludeExcludeInfo::Exclude>(
        "exclude");
}
void TavroCohort::CohortProperties::Describe(TypeDescription<CohortProperties> type) {
    type.Field<&CohortProperties::Type>("type")
        .Field<&CohortProperties::Expression>("expression")
        .Field<&CohortProperties::StrProperty>("strProperty")
        .Field<&CohortProperties::NumProperty>("numProperty");
}

void TavroCohort::Describe(TypeDescription<TavroCohort> type) {
    type.Base<TavroResource>()
        .Field<&TavroCohort::SociallyConnected>("sociallyConnected")
        .Field<&TavroCohort::IsPayer>("isPayer")
        .Field<&TavroCohort::Platforms>("platforms")
        .Field<&TavroCohort::AppVersions>("appVersions")
        .Field<&TavroCohort::Countries>("countries")
        .Field<&TavroCohort::Locales>("locales")
        .Field<&TavroCohort::DeviceTypes>("deviceTypes")
        .Field<&TavroCohort::MaxLevels>("maxLevels")
        .Field<&TavroCohort::InstallTs>("installTs")
        .Field<&TavroCohort::Tags>("tags")
        .Field<&TavroCohort::Expressions>("expressions")
        .Field<&TavroCohort::GraphQlProperties>("graphQlProperties")
        .Field<&TavroCohort::CustomCohortProperties>("customCohortProperties")
        .Field<&TavroCohort::FirstPurchaseAmount>("firstPurchaseAmount")
        .Field<&TavroCohort::ValidPurchaseAmount>("validPurchaseAmount")
        .Field<&TavroCohort::ValidNetPurchaseAmount>("validNetPurchaseAmount")
        .Field<&TavroCohort::AveragePurchaseSize>("averagePurchaseSize")
        .Field<&TavroCohort::AverageDaysPerPurchase>("averageDaysPerPurchase")
        .Field<&TavroCohort::DaysSinceLastSession>("daysSinceLastSession")
        .Field<&TavroCohort::TimeSinceFirstPurchaseMs>("timeSinceFirstPurchaseInMillis")
        .Field<&TavroCohort::TimeSinceLastPurchaseMs>("timeSinceLastPurchaseInMillis")
        .Field<&TavroCohort::SessionCount>("sessionCnt");
}

}
