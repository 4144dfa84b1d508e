#pragma once

class RecordLists;

void addMailFeature(RecordLists &lists);
