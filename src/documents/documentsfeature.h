#pragma once

class RecordLists;

void addDocumentsFeature(RecordLists &lists);
