#pragma once

#include "CommonSdk/Collections/ReadOnlyCollections.h"
#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Logging/LogInfo.h"

#include <map>

namespace Kelvane::CommonSdk {

class Logger;

// Each may answer with none.
using DictionaryAccumulatorProvider = Delegate<Dictionary()>;
using DictionaryAccumulatorFutureProvider = Delegate<FuturePtr<ReadOnlyDictionary<>>()>;

// What a validator has against an entry, or against the whole.
struct DictionaryAccumulatorError {
    std::optional<std::string> key;
    Value value;
    // Without it nothing is logged.
    std::optional<std::string> error;
    // Without it the handler decides.
    std::optional<LogLevel> logLevel;
};
using DictionaryAccumulatorErrors = std::vector<DictionaryAccumulatorError>;

class IDictionaryAccumulatorValidationHandler {
public:
    virtual ~IDictionaryAccumulatorValidationHandler() = default;
    // After every merge, also one without errors.
    virtual void Process(const DictionaryAccumulatorErrors &errors) = 0;
};

class DictionaryAccumulatorValidationLogger : public IDictionaryAccumulatorValidationHandler {
public:
    // Without a logger it takes its own.
    DictionaryAccumulatorValidationLogger(const std::optional<std::string> &prefix, LogLevel defaultLogLevel,
                                          Logger *logger = nullptr);

    void Process(const DictionaryAccumulatorErrors &errors) override;

private:
    std::string LineFor(const DictionaryAccumulatorError &error) const;

    const std::string prefix;
    const LogLevel defaultLogLevel;
    Logger &logger;
};

// Makes one dictionary of what several providers give, and has it checked. Validators only report: nothing is left out
// for their sake. Where two providers have a key, that is logged, and the one that answered later counts. A provider or
// validator that throws is logged and skipped; a provider's future that fails, fails the whole.
class DictionaryAccumulator : public Target {
public:
    using ErrorHandler = std::shared_ptr<IDictionaryAccumulatorValidationHandler>;
    using PairProvider = Delegate<std::optional<std::pair<std::string, Value>>()>;
    // Answers with what is wrong.
    using KeyValidator = Delegate<std::optional<std::string>(std::string_view key, const Value &value)>;
    using DictionaryValidator = Delegate<DictionaryAccumulatorErrors(const ReadOnlyDictionary<> &)>;

    // The handler may be none.
    DictionaryAccumulator(std::shared_ptr<IExecutor> executor, ErrorHandler errorHandler)
        : executor(std::move(executor)), errorHandler(std::move(errorHandler)) {}
    // On the executor of the current scope's common injector.
    explicit DictionaryAccumulator(ErrorHandler errorHandler);

    // An equal one counts once.
    void AddProvider(const DictionaryAccumulatorFutureProvider &provider);
    void AddProvider(const DictionaryAccumulatorProvider &provider);
    // This kind cannot be removed.
    void AddProvider(const PairProvider &provider);
    void RemoveProvider(const DictionaryAccumulatorFutureProvider &provider) { std::erase(providers, provider); }
    void RemoveProvider(const DictionaryAccumulatorProvider &provider) { std::erase(legacyProviders, provider); }

    // In place of the key's earlier one; none removes that.
    void AddKeyValidator(const std::string &key, KeyValidator validator);
    void AddDictionaryValidator(const DictionaryValidator &validator);

    // Without recompute the last future is given again, whatever became of it.
    FuturePtr<ReadOnlyDictionary<>> AccumulateFuture(bool recompute);
    // Blocks the thread for 30 seconds at most, so no provider may need this thread to answer.
    ReadOnlyDictionary<> Accumulate(bool recompute) { return AccumulateFuture(recompute)->Get(30000); }
    // Of the last merge.
    const DictionaryAccumulatorErrors &ValidationErrors() const { return validationErrors; }

private:
    ReadOnlyDictionary<> InternalAccumulate(const std::vector<ReadOnlyDictionary<>> &dictionaries);
    void ValidateEntry(std::string_view key, const Value &value, DictionaryAccumulatorErrors &errors) const;
    void ValidateWhole(const ReadOnlyDictionary<> &merged, DictionaryAccumulatorErrors &errors) const;

    const std::shared_ptr<IExecutor> executor;
    const ErrorHandler errorHandler;
    std::vector<DictionaryAccumulatorFutureProvider> providers;
    std::vector<DictionaryAccumulatorProvider> legacyProviders;
    std::map<std::string, KeyValidator, std::less<>> keyValidators;
    std::vector<DictionaryValidator> dictionaryValidators;
    FuturePtr<ReadOnlyDictionary<>> lastDictionary;
    DictionaryAccumulatorErrors validationErrors;
};

}
