#pragma once

#include "CommonSdk/Collections/ReadOnlyCollections.h"
#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Logging/LogInfo.h"

#include <map>

namespace Kelvane::CommonSdk {

class Logger;

// A provider may return null.
using DictionaryAccumulatorProvider = Delegate<Dictionary()>;
using DictionaryAccumulatorFutureProvider = Delegate<FuturePtr<ReadOnlyDictionary<>>()>;

// A validator's complaint about an entry, or about the whole dictionary.
struct DictionaryAccumulatorError {
    std::optional<std::string> key;
    Value value;
    // The text for the log. Without a text, nothing is logged.
    std::optional<std::string> error;
    // The level in the log. Without a level, the handler's default is used.
    std::optional<LogLevel> logLevel;
};
using DictionaryAccumulatorErrors = std::vector<DictionaryAccumulatorError>;

class IDictionaryAccumulatorValidationHandler {
public:
    virtual ~IDictionaryAccumulatorValidationHandler() = default;
    // Called after every merge, even if there are no errors.
    virtual void Process(const DictionaryAccumulatorErrors &errors) = 0;
};

class DictionaryAccumulatorValidationLogger : public IDictionaryAccumulatorValidationHandler {
public:
    // If `logger` is null, the errors go to this class's own logger.
    DictionaryAccumulatorValidationLogger(const std::optional<std::string> &prefix, LogLevel defaultLogLevel,
                                          Logger *logger = nullptr);

    void Process(const DictionaryAccumulatorErrors &errors) override;

private:
    std::string LineFor(const DictionaryAccumulatorError &error) const;

    const std::string prefix;
    const LogLevel defaultLogLevel;
    Logger &logger;
};

// Merges the dictionaries of several providers. Validators check the result, but only report mistakes. If two providers
// have the same key, that is logged, and the later answer is used. A provider or validator that throws is logged and
// skipped, but if a provider's future fails, the whole merge fails.
class DictionaryAccumulator : public Target {
public:
    using ErrorHandler = std::shared_ptr<IDictionaryAccumulatorValidationHandler>;
    using PairProvider = Delegate<std::optional<std::pair<std::string, Value>>()>;
    // Returns what is wrong; nullopt if nothing is.
    using KeyValidator = Delegate<std::optional<std::string>(std::string_view key, const Value &value)>;
    using DictionaryValidator = Delegate<DictionaryAccumulatorErrors(const ReadOnlyDictionary<> &)>;

    // The handler may be null.
    DictionaryAccumulator(std::shared_ptr<IExecutor> executor, ErrorHandler errorHandler)
        : executor(std::move(executor)), errorHandler(std::move(errorHandler)) {}
    // Uses the executor of the current scope's common injector.
    explicit DictionaryAccumulator(ErrorHandler errorHandler);

    // Adding an equal provider again changes nothing.
    void AddProvider(const DictionaryAccumulatorFutureProvider &provider);
    void AddProvider(const DictionaryAccumulatorProvider &provider);
    // Providers of this kind can't be removed.
    void AddProvider(const PairProvider &provider);
    void RemoveProvider(const DictionaryAccumulatorFutureProvider &provider) { std::erase(providers, provider); }
    void RemoveProvider(const DictionaryAccumulatorProvider &provider) { std::erase(legacyProviders, provider); }

    // Replaces the key's earlier validator; null removes it.
    void AddKeyValidator(const std::string &key, KeyValidator validator);
    void AddDictionaryValidator(const DictionaryValidator &validator);

    // Starts a new merge. If `recompute` is false, the last merge's future is returned again instead, whatever its
    // outcome.
    FuturePtr<ReadOnlyDictionary<>> AccumulateFuture(bool recompute);
    // Blocks the thread for 30 seconds at most, so no provider may need this thread to answer.
    ReadOnlyDictionary<> Accumulate(bool recompute) { return AccumulateFuture(recompute)->Get(30000); }
    // The errors of the last merge.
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
