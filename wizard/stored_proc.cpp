#include "wizard/stored_proc.h"

void CPZV_StoredProc::LoadProcedures(KX_TRANSACTION& transaction) {
    procedures_ = pzvSortedProcedures(transaction);
    listed_.clear();
}

std::string CPZV_StoredProc::GetProcedureList(const KX_TRANSACTION& transaction, bool includeSystem) {
    std::string list;
    listed_.clear();
    for (std::size_t i = 0; i < procedures_.size(); ++i) {
        if (procedures_[i].system && !includeSystem) continue;
        list += pzvListedName(transaction, procedures_[i]) + "\r\n";
        listed_.push_back(i);
    }
    return list;
}

const KX_DBPROCEDURE* CPZV_StoredProc::listed(int number) const {
    const bool isListed = number > 0 && number <= std::ssize(listed_);
    return isListed ? &procedures_[listed_[static_cast<std::size_t>(number) - 1]] : nullptr;
}

std::optional<PZV_PROCEDURE> CPZV_StoredProc::GetExecuteSyntax(KX_TRANSACTION& transaction,
                                                               int number) const {
    const KX_DBPROCEDURE* procedure = listed(number);
    if (!procedure) return std::nullopt;
    PZV_PROCEDURE called = pzvCallOf(transaction, *procedure);
    return transaction.errorCode ? std::nullopt : std::optional(std::move(called));
}

std::string CPZV_StoredProc::GetProcedureSource(KX_TRANSACTION& transaction, int number) const {
    const KX_DBPROCEDURE* procedure = listed(number);
    return procedure ? kxvmDbProcedureSource(transaction, *procedure) : std::string();
}
