/*
 * Builds one validator's answer from those of several others. AllValidators and AnyValidators go
 * through a flat list and pass the context on, while CombinerValidator walks a nested tree and
 * ExpressionValidator feeds named results to an evaluator. The first three stop as soon as the
 * result is certain; the last one asks its whole list first.
 */
#include "Game/UI/Validators/CombiningValidators.h"

#include "Game/UI/Validators/ValidatorBases.h"

#include "Foundation/Describe.h"
#include "GameServices/expr/ExpressionEvaluator.h"

namespace Tarrowby {

using namespace Norvex;

bool AllValidators::IsDataValid(const IContext *const &context) {
    return std::ranges::all_of(validators, [&](const auto &validator) { return AskWithContext(*validator, context); });
}

// An empty list gives false here, whereas it gives true in AllValidators.
bool AnyValidators::IsDataValid(const IContext *const &context) {
    return std::ranges::any_of(validators, [&](const auto &validator) { return AskWithContext(*validator, context); });
}

AssetValidator *CombinerValidator::Comparison::Compare() const {
    AssetValidator *first = validator && validator->IsValid() ? validator.Get() : nullptr;
    // True when this validator alone decides: a false one ends an "and" with null, and a true one
    // ends an "or" with itself. A null validator is skipped and decides nothing.
    if (validator && isAnd != (first != nullptr))
        return first;
    for (const Comparison &other : others) {
        // A nested comparison that is empty returns null, so it makes an "and" false and leaves an
        // "or" undecided.
        AssetValidator *found = other.Compare();
        // Stops at the first false in an "and", and at the first true in an "or".
        if (isAnd != (found != nullptr))
            return found;
        if (!first)
            first = found;
    }
    // Reached only if nothing decided early. In an "and" of A and B that are both true, first is
    // A. In an "or" whose members were all false, and in an empty comparison, it is still null.
    return first;
}

// The constructor and destructor are defined here because the header only declares
// ExpressionEvaluator, and unique_ptr needs the complete class to delete it.
ExpressionValidator::ExpressionValidator() = default;
ExpressionValidator::~ExpressionValidator() = default;

// Must run before IsDataValid, which uses progressExpr without checking it. A later change of
// evalExpression has no effect until this runs again.
void ExpressionValidator::OnEnabled() {
    progressExpr = std::make_unique<gs::expr::ExpressionEvaluator>(std::string_view(evalExpression));
}

bool ExpressionValidator::IsDataValid(const IContext *const &) {
    const Dictionary globalState;
    // The names of the validators become the variables of the expression, so renaming a validator
    // means changing evalExpression too.
    for (const Ref<ContextualAssetValidator> &validator : validators)
        globalState.Add(validator->Name(), validator->IsDataValid(nullptr));
    const Value result = progressExpr->evaluate(globalState);
    if (!result.Is<bool>())
        throw CastError("The expression of " + Name() + " gives neither true nor false");
    return Convert<bool>(result);
}

void AllValidators::Describe(TypeDescription<AllValidators> type) {
    type.Base<ContextualAssetValidator>().Fields<&AllValidators::validators>();
}
DESCRIBED_TYPE(AllValidators, "Tarrowby.AllValidators")

void AnyValidators::Describe(TypeDescription<AnyValidators> type) {
    type.Base<ContextualAssetValidator>().Fields<&AnyValidators::validators>();
}
DESCRIBED_TYPE(AnyValidators, "Tarrowby.AnyValidators")

void CombinerValidator::Comparison::Describe(TypeDescription<Comparison> type) {
    type.Fields<&Comparison::isAnd, &Comparison::validator, &Comparison::others>();
}
void CombinerValidator::Describe(TypeDescription<CombinerValidator> type) {
    type.Base<ContextualAssetValidator>().Fields<&CombinerValidator::compare>();
}
DESCRIBED_TYPE(CombinerValidator, "Tarrowby.CombinerValidator")

void ExpressionValidator::Describe(TypeDescription<ExpressionValidator> type) {
    type.Base<ContextualAssetValidator>()
        .Fields<&ExpressionValidator::validators, &ExpressionValidator::evalExpression>();
}
DESCRIBED_TYPE(ExpressionValidator, "Tarrowby.ExpressionValidator")

}
