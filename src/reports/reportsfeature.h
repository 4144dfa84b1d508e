#pragma once

class RecordLists;

/// Comes behind the features that reports are about.
void addReportsFeature(RecordLists &lists);
