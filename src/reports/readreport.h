#pragma once
#include "data/databaseservice.h"
#include "printing/printing.h"
#include "reports/reportrequest.h"

/// Reads all that a report says, on a thread of the database. What comes back lays it out for any paper, without reading again, and
/// belongs on a thread that may take its time.
std::function<paper::Printout(const PaperFrame &)> readReport(DatabaseService &db, const ReportRequest &request, const Settings &settings);
