// The database's stored procedures, as a wizard lists and chooses them: by the numbers of their lines.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "dialogs/datasource/procedures.h"

class CPZV_StoredProc {
  public:
    // None where the database refuses.
    void LoadProcedures(KX_TRANSACTION& transaction);
    // One on each line; the numbers are those of the list that was asked for last.
    std::string GetProcedureList(const KX_TRANSACTION& transaction, bool includeSystem);
    // Nothing for a number that isn't listed, or when the database refuses.
    std::optional<PZV_PROCEDURE> GetExecuteSyntax(KX_TRANSACTION& transaction, int number) const;
    std::string GetProcedureSource(KX_TRANSACTION& transaction, int number) const;

  private:
    const KX_DBPROCEDURE* listed(int number) const;

    std::vector<KX_DBPROCEDURE> procedures_;
    std::vector<std::size_t> listed_;  // their places, line by line
};
