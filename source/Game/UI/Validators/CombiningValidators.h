#pragma once

#include "Engine/Utilities/Validators.h"

#include <memory>

namespace gs::expr {
class ExpressionEvaluator;
}

// Validators that are made of others.
namespace Tarrowby {

// Both hand the context on, ask in their order, and no further than they need to. Without any validators, "all" holds
// and "any" does not.
class AllValidators final : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;
    static void Describe(TypeDescription<AllValidators> type);

private:
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

class AnyValidators final : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;
    static void Describe(TypeDescription<AnyValidators> type);

private:
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

// A tree of "and" and "or". Its validators get no context.
class CombinerValidator final : public Norvex::ContextualAssetValidator {
public:
    struct Comparison {
        // The first validator that made it hold, or none. An empty node never holds.
        Norvex::AssetValidator *Compare() const;
        static void Describe(TypeDescription<Comparison> type);

        bool isAnd = true;
        // May be none. It is asked before the others.
        Ref<Norvex::AssetValidator> validator;
        std::vector<Comparison> others;
    };

    bool IsDataValid(const Norvex::IContext *const &) override { return compare.Compare() != nullptr; }
    static void Describe(TypeDescription<CombinerValidator> type);

private:
    Comparison compare;
};

// An expression over the answers of its validators, by their names: "IsHard && !HasFailed". All of them are asked, and
// without a context. Two of one name, and a result that is no truth value, throw.
class ExpressionValidator final : public Norvex::ContextualAssetValidator {
public:
    ExpressionValidator();
    ~ExpressionValidator() override;

    bool IsDataValid(const Norvex::IContext *const &context) override;
    static void Describe(TypeDescription<ExpressionValidator> type);

protected:
    void OnEnabled() override;

private:
    std::vector<Ref<Norvex::ContextualAssetValidator>> validators;
    std::string evalExpression;

    std::unique_ptr<gs::expr::ExpressionEvaluator> progressExpr;
};

}
