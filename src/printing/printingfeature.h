#pragma once

class RecordLists;

void addPrintingFeature(RecordLists &lists);
