#pragma once

class RecordLists;

void addDocumentsLists(RecordLists &lists);
